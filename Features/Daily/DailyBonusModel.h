#pragma once

#include "Features/Daily/DailyBonus.h"
#include "Model/BaseModel.h"
#include "Records/Rewards/Reward.h"

struct DailyRewardConfigOrder;
struct DailyMilestoneSettings;

struct DailyBonusClaimInfo {
    const DailyMilestoneSettings* Settings = nullptr;  // the milestone that this claim has reached; null if none
    std::vector<Reward> MilestoneRewards, DayRewards;
};

// A gift for each day. The gifts are planned for weeks of seven days. If the player misses a day, the next week begins. The gift of a
// day can be taken from three in the morning on.
class DailyBonusModel : public BaseModel<DailyBonusModel> {
public:
    static constexpr int StartHour = 3, NotificationHour = 8, MaxDays = 7;

    const DailyRewardConfigOrder* CurrentConfig() const;
    int CurrentDay() const { return Data<DailyBonus>().CurrentDay; }
    int CurrentMilestoneValue() const { return Data<DailyBonus>().TotalDays; }
    float GetMilestoneProgress() const { return GetMilestoneProgress(CurrentMilestoneValue()); }
    static float GetMilestoneProgress(int value);  // returns 1 at the last milestone
    bool IsUnlocked() const;
    bool CanClaim() const;
    DailyBonusClaimInfo Claim();
    static std::vector<Reward> GetMyRewards(const DailyMilestoneSettings& milestone);  // with album pieces if there is an album
    int64_t GetNextClaimTimestamp(int startHour) const;
    int64_t NextClaimTimestamp() const { return GetNextClaimTimestamp(StartHour); }

    void Initialize(const LoginResponse&, UserData&) override { ResetConfigIfNeeded(); }
    void OnLevelFinished(const LevelFinishedArgs&) override { ResetConfigIfNeeded(); }
    void ScheduleNotifications() override;
    void ResetConfigIfNeeded();  // changes the gifts, so don't call it while the player sees them

private:
    bool ShouldResetConfig() const;
    void ResetConfig();
};
