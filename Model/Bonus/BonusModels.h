#pragma once

#include "GameMechanics/Data/MomsGift.h"
#include "Model/BaseModel.h"
#include "Records/Login/LoginMessages.h"
#include "Model/UserData.h"
#include "Utility/Event.h"

// Factors and extra cards for some time.
class BonusRewardsModel : public BaseModel<BonusRewardsModel> {
public:
    OneActiveBonusReward* GetActiveBonus(RewardType type) const;  // running or not; none: there never was one
    bool IsActive(RewardType type) const;
    int GetRewardMultiplier() const { return AmountOr(RewardType::RewardsMultiplier, 1); }
    int GetCardMasteryMultiplier() const { return AmountOr(RewardType::CardTreasuryMultiplier, 1); }
    int GetStartLevelExtraCards() const { return AmountOr(RewardType::StartLevelExtraCard, 0); }

    void AssignBonusReward(const Reward& reward);  // one that runs is lengthened and keeps its factor

private:
    int AmountOr(RewardType type, int otherwise) const;
};

// Every win in a row brings the next level one more gift; a loss takes them all.
class MomsGiftModel : public BaseModel<MomsGiftModel> {
public:
    bool Unlocked() const;
    int CurrentValue() const { return Data().MomsGiftData.currentValue; }
    int MaxRewards() const;
    MomsGiftLevelStarter GetStartingData() const;

    void OnForcedLoseLife();
    void OnLevelFinished(const LevelFinishedArgs& args) override;
};

// After many wins in a row a golden zeppelin comes along, until a level is lost.
class SuperCopterModel : public BaseModel<SuperCopterModel> {
public:
    bool IsEnabled() const { return _settings && _settings->enabled && Data().SuperCopterState; }
    bool IsUnlocked() const;
    bool IsActivated() const { return IsEnabled() && CurrentWins() >= WinsNeeded(); }
    bool ShowPreview() const;
    int CurrentWins() const { return Data().SuperCopterState ? Data().SuperCopterState->Wins : 0; }
    int WinsNeeded() const { return _settings ? _settings->winsNeeded : 0; }

    void OnForcedQuit();
    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;

private:
    std::optional<SuperCopterSettings> _settings;
};

struct DailyRewardConfigOrder;
struct DailyMilestoneSettings;

struct DailyBonusClaimInfo {
    const DailyMilestoneSettings* Settings = nullptr;  // reached with this claim
    std::vector<Reward> MilestoneRewards, DayRewards;
};

// A gift for each day, seven of them a week; who misses a day begins the next week. Days begin at three in the morning.
class DailyBonusModel : public BaseModel<DailyBonusModel> {
public:
    static constexpr int StartHour = 3, NotificationHour = 8, MaxDays = 7, MaxMilestoneProgress = 30;

    const DailyRewardConfigOrder* CurrentConfig() const;
    int CurrentDay() const { return Data().DailyBonus.CurrentDay; }
    int CurrentMilestoneValue() const { return Data().DailyBonus.TotalDays; }
    float GetMilestoneProgress() const { return static_cast<float>(CurrentMilestoneValue()) / MaxMilestoneProgress; }
    bool IsUnlocked() const;
    bool CanClaim() const;
    DailyBonusClaimInfo Claim();
    int64_t GetNextClaimTimestamp(int startHour) const;

    void Initialize(const LoginResponse&, UserData&) override { ResetConfigIfNeeded(); }
    void OnLevelFinished(const LevelFinishedArgs&) override { ResetConfigIfNeeded(); }
    void ScheduleNotifications() override;

private:
    bool ShouldResetConfig() const;
    void ResetConfigIfNeeded();
    void ResetConfig();
};

// A few coins a day, the later ones after a video.
class DailyCoinsModel : public BaseModel<DailyCoinsModel> {
public:
    Event<> ModelUpdated{"daily coins"};

    bool IsEnabled() const;
    bool IsUnlocked() const;
    bool CanClaim() const { return NextClaimTimestamp() < Now(); }
    bool ShouldWatchAd() const { return Data().DailyCoinsState.index >= _settings.adIndexStart; }
    int64_t NextClaimTimestamp() const;
    ::Reward Reward() const { return ::Reward::FromCoins(_settings.coinsAmount); }
    void Claim();

    void Initialize(const LoginResponse& loginResponse, UserData&) override;
    void ScheduleNotifications() override;
    void SaveState() override;

private:
    static int64_t Now();
    DailyCoinsStateMsg _settings;
};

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

// Asks for a rating after wins in a row, and then not again for long.
class RateMyAppModel : public BaseModel<RateMyAppModel> {
public:
    bool ShouldShow() const;
    void OnShown(bool confirmRate);
    void OnConfirmRate();
    void OnLaterRate();

    void Initialize(const LoginResponse& loginResponse, UserData&) override {
        _settings = loginResponse.dynSett.platformSettings.rateMyAppSettings;
    }

private:
    RateMyAppSettings _settings;
};

// Gifts for who comes back after days.
class WelcomeBackUtil {
public:
    static bool HasWelcomeBackReward();
    static int GetDaysPassed();
    static std::vector<Reward> GetWelcomeBackGifts();
};
