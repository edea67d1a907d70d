#pragma once

#include "Model/BaseModel.h"
#include "Records/Login/DynamicSettings.h"
#include "Records/User/User.h"
#include "Services/Preferences/UserKeystore.h"
#include "Utility/Event.h"
#include "Utility/Time/DateTime.h"

struct GetFullProfileResponse;
template <class T>
class ServerCall;

enum class SignInStatus : uint8_t {
    Failed,        // no useful answer
    Linked,
    OtherAccount   // the account belongs to another player; offer to switch to that one
};

struct SignInResult {
    SignInStatus status = SignInStatus::Failed;
    int64_t oldUserId = 0;  // if the account belongs to another player: the id of that player
};

// Who the player is: id, name, picture and badges, and the linked accounts with which the player can log in on a new device.
class UserModel : public BaseModel<UserModel> {
public:
    static constexpr std::string_view LastViewPlayerUserBadges = "LastViewPlayerUserBadges";

    User Me;
    ::DynamicSettings DynamicSettings;
    DateTime RegistrationDate;
    int64_t LastLoginTimestamp = 0;
    bool IsFirstSession = false;
    Event<> ProfileUpdatedEvent{"profile updated"};
    Event<> ModelUpdated{"user updated"};
    Event<> GuildChanged{"own guild changed"};  // raised after the player has joined, founded or left a team; see Me.myGuild

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void Subscribe() override;
    void SaveState() override;

    static bool HasUserId();
    static int64_t UserId();
    bool HasFacebookId() const { return !Me.facebookId.empty(); }
    bool HasGoogleId() const { return !Me.googleUserId.empty(); }
    bool HasAppleId() const { return !Me.appleUserId.empty(); }
    bool HintsEnabled() { return _hintsEnabled.GetValue(); }
    void SetHintsEnabled(bool isEnabled) { _hintsEnabled.SetValue(isEnabled); }
    bool IsPayer() const;
    double DaysFromRegistration() const;
    bool CanUpdateGame() const;
    bool ShouldUpdateGame() const;
    bool IsUsernameSetByUser() const;

    void UpdateUserProfile(int64_t imageId, int32_t frameId, int32_t badgeId);
    void UpdateUsername(std::string newUsername);
    // Takes name and picture from the server, because another device may have changed them.
    void UpdateNameAndPicture(const LoginResponse& login);
    ServerCall<GetFullProfileResponse> GetFullProfile(int64_t userId);

    Answer<SignInResult> LoginToFacebook(std::string facebookId);
    Answer<SignInResult> LoginToGoogle(std::string googleUserId);
    Answer<SignInResult> LoginToApple(std::string appleUserId);
    void LogoutToFacebook();
    void LogoutToGoogle();
    void LogoutToApple();

    void UnlockBadge(int32_t badgeId);
    // Returns the badge that a gift with this badge brings. If the player has it, this is the next one; with all badges, the newest.
    int32_t FindBadgeToWin(int32_t badgeId) const;
    bool IsBadgeUnlocked(int32_t badgeId) const;
    const std::vector<int32_t>& GetUnlockedBadgeIds() const;
    int32_t TotalUnlockedBadges() const;
    int32_t LastViewPlayerBadges() const { return static_cast<int32_t>(UserKeystore::GetLong(LastViewPlayerUserBadges)); }
    bool HasMissingViewedBadges() const { return LastViewPlayerBadges() < TotalUnlockedBadges(); }
    void MarkViewedBadges();

    // Switches this device to another player; load "LoginScene" afterwards. Uploads the old player's game first. Returns false if that
    // fails or if the device can't be written; then nothing has changed. If the game is killed while it is switching, the device
    // belongs to one of the two players and has no data of the other.
    static Answer<bool> SwitchAccount(int64_t userId);
    // Switches this device to a new player. The old player's game stays on the server as it is. Returns false
    // if the device can't be written.
    static bool BeginAnew();

private:
    Routine SendUsername(std::string username);
    Routine SendProfile();
    static bool SwitchToUser(int64_t userId);

    void OnProfileChanged();

    RunningRoutine _sendingProfile;
    bool _hasChangedProfile = false;  // true if the player has changed the name or the picture since the login
    int64_t _registrationTimestamp = 0;
    SmartBoolUserKeystoreEntry _hintsEnabled{"HintsEnabledKey", true};
};
