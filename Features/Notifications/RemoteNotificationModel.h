#pragma once

#include "Model/BaseModel.h"
#include "Services/Notifications/PushMessaging.h"

#include <memory>

// Sends the server the token that it needs for push notifications to this device.
class RemoteNotificationModel : public BaseModel<RemoteNotificationModel> {
public:
    static constexpr std::string_view NotificationWarningTimestamp = "NotificationsTimestamp";

    Event<> OnNotificationSeenEvent{"notifications seen"};

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnFirebaseInitialized(std::unique_ptr<IPushMessaging> messaging);
    void OnNotificationSeen();
    int64_t LastSeenTimestamp() const;

private:
    void OnTokenReceived(const std::string& token);
    void UpdateToken(const std::string& newToken);
    Routine SendToken(std::string newToken);

    std::unique_ptr<IPushMessaging> _messaging;
    std::string _waitToken;  // a token that arrived before the login
    RunningRoutine _update;
    bool _initialized = false;  // whether a player has logged in; the server can't store a token before that
};
