#pragma once

#include "Features/Daily/DailyBonus.h"
#include "Model/BaseModel.h"
#include "Records/Rewards/Reward.h"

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
    int CurrentDay() const { return Data<DailyBonus>().CurrentDay; }
    int CurrentMilestoneValue() const { return Data<DailyBonus>().TotalDays; }
    float GetMilestoneProgress() const { return GetMilestoneProgress(CurrentMilestoneValue()); }
    static float GetMilestoneProgress(int value) { return static_cast<float>(value) / MaxMilestoneProgress; }
    bool IsUnlocked() const;
    bool CanClaim() const;
    DailyBonusClaimInfo Claim();
    static std::vector<Reward> GetMyRewards(const DailyMilestoneSettings& milestone);  // with album pieces while there is an album
    int64_t GetNextClaimTimestamp(int startHour) const;
    int64_t NextClaimTimestamp() const { return GetNextClaimTimestamp(StartHour); }

    void Initialize(const LoginResponse&, UserData&) override { ResetConfigIfNeeded(); }
    void OnLevelFinished(const LevelFinishedArgs&) override { ResetConfigIfNeeded(); }
    void ScheduleNotifications() override;
    void ResetConfigIfNeeded();  // not under the player's eyes: it changes the gifts

private:
    bool ShouldResetConfig() const;
    void ResetConfig();
};
