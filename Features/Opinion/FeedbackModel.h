#pragma once

#include "Model/BaseModel.h"
#include "Records/Opinion/FeedbackSettingsMsg.h"
#include "Utility/Event.h"

// A form for the player's opinion, once for each of its ids.
class FeedbackModel : public BaseModel<FeedbackModel> {
public:
    Event<> OnOpenEvent{"feedback opened"};

    bool IsActive() const;
    std::string Url() const;
    bool HasRewards() const { return _feedbackSettings && !_feedbackSettings->rewards.empty(); }
    std::vector<Reward> OnOpen();  // and what it brought

    void Initialize(const LoginResponse& loginResponse, UserData&) override;

private:
    std::optional<FeedbackSettingsMsg> _feedbackSettings;
};
