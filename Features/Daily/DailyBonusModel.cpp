#include "Features/Daily/DailyBonusModel.h"

#include "Model/ModelOrder.h"
#include "Model/Rewards/AlbumGifts.h"
#include "Model/UserDataOrder.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "Utility/Log.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

#include <algorithm>

const DailyRewardConfigOrder* DailyBonusModel::CurrentConfig() const {
    return DailyBonusSettings::Instance().GetConfig(Data<DailyBonus>().ConfigOrder);
}
bool DailyBonusModel::IsUnlocked() const {
    return DailyBonusSettings::Instance().enabled && LastLevelWon() >= DailyBonusSettings::Instance().unlockLevel;
}

// The player can take one gift on each day, from three in the morning on. The very first gift can be taken at any time.
bool DailyBonusModel::CanClaim() const {
    if (!IsUnlocked() || !GameTime::IsServerTimeInitialized())
        return false;

    int64_t lastClaim = Data<DailyBonus>().LastClaimTimestamp;
    if (lastClaim == 0)
        return true;

    auto now = GameTime::Now();
    bool isNextDay = !TimeUtil::AreSameDates(now, TimeUtil::ConvertToLocal(lastClaim));
    return isNextDay && now.Hour() >= StartHour;
}

// Returns whether the player has missed a day, in the player's time zone, as in CanClaim. Waits for the server's time. Otherwise the
// player could lose the rest of the week because of a wrong clock.
bool DailyBonusModel::ShouldResetConfig() const {
    auto lastClaimDate = TimeUtil::ConvertToLocal(Data<DailyBonus>().LastClaimTimestamp).Date();
    return GameTime::IsServerTimeInitialized() && GameTime::Now().Date() - lastClaimDate > TimeSpan::FromDays(1);
}

void DailyBonusModel::ResetConfigIfNeeded() {
    if (ShouldResetConfig()) {
        ResetConfig();
        return;
    }

    // If the settings no longer contain the player's week, the player continues on the same day of the first week.
    auto& weeks = DailyBonusSettings::Instance().configs;
    if (!CurrentConfig() && !weeks.empty()) {
        Data<DailyBonus>().ConfigOrder = weeks.front().ConfigOrder;
        SaveState();
    }
}

// Begins the gifts of the next week. In the settings, each week has a number, its `ConfigOrder`.
void DailyBonusModel::ResetConfig() {
    auto& bonus = Data<DailyBonus>();
    auto oldBonus = bonus;

    bool hasNeverClaimed = bonus.LastClaimTimestamp == 0;
    bonus.CurrentDay = 1;
    bonus.ConfigOrder = hasNeverClaimed ? 1 : bonus.ConfigOrder + 1;  // a new player begins with the first week

    // After the last week of the settings, the first one comes again.
    auto& settings = DailyBonusSettings::Instance();
    if (!settings.GetConfig(bonus.ConfigOrder) && !settings.configs.empty())
        bonus.ConfigOrder = settings.configs.front().ConfigOrder;

    if (!SameRecords(oldBonus, bonus))
        SaveState();
}

std::vector<Reward> DailyBonusModel::GetMyRewards(const DailyMilestoneSettings& milestone) {
    auto rewards = milestone.Rewards;
    if (AlbumGifts::Now().inDailyBonus)
        rewards.insert(rewards.end(), milestone.CollectionRewards.begin(), milestone.CollectionRewards.end());
    return rewards;
}

// Returns after how many days the last milestone is reached. The first one then comes again.
static int DaysUntilLastMilestone() {
    int days = 1;
    for (auto& milestone : DailyBonusSettings::Instance().milestones)
        days = std::max(days, milestone.Points);
    return days;
}

float DailyBonusModel::GetMilestoneProgress(int value) { return static_cast<float>(value) / static_cast<float>(DaysUntilLastMilestone()); }

// After some numbers of days, the player also gets the gifts of a milestone. Returns null if this isn't one of them.
static const DailyMilestoneSettings* FindMilestone(int totalDays) {
    for (auto& milestone : DailyBonusSettings::Instance().milestones)
        if (milestone.Points == totalDays)
            return &milestone;
    return nullptr;
}

// Gives the player the gift of this day and, on some days, the gifts of a milestone. Returns them for the screen.
DailyBonusClaimInfo DailyBonusModel::Claim() {
    auto& bonus = Data<DailyBonus>();
    auto* config = CurrentConfig();
    if (!config)
        throw std::logic_error("there is no daily bonus");

    DailyBonusClaimInfo claim;
    int day = bonus.CurrentDay;
    claim.DayRewards = config->Days.at(static_cast<size_t>(day - 1)).Rewards;
    for (auto& reward : claim.DayRewards)
        reward.Assign(RewardSource::DailyBonusDay);  // gives it to the player

    ++bonus.CurrentDay;
    if (bonus.CurrentDay > MaxDays)
        ResetConfig();  // begins the next week, on its first day
    bonus.LastClaimTimestamp = GameTime::UtcNowTimestamp();

    ++bonus.TotalDays;
    int totalDays = bonus.TotalDays;
    if (totalDays >= DaysUntilLastMilestone())
        bonus.TotalDays = 0;

    claim.Settings = FindMilestone(totalDays);
    if (claim.Settings)
        claim.MilestoneRewards = GetMyRewards(*claim.Settings);
    for (auto& reward : claim.MilestoneRewards)
        reward.Assign(RewardSource::DailyBonusMilestone);

    AnalyticsTracker::LogEvent("DailyBonusClaim", {{"day", Compose(day)}, {"milestone", Compose(totalDays)}});
    SaveState();
    return claim;
}

// Returns the given hour of the day after the player's last gift.
int64_t DailyBonusModel::GetNextClaimTimestamp(int startHour) const {
    int64_t lastClaim = Data<DailyBonus>().LastClaimTimestamp;
    if (lastClaim == 0)
        lastClaim = GameTime::UtcNowTimestamp();

    // Use the player's time zone, as CanClaim does: when it is evening in America, the next day has already begun in UTC.
    auto nextDay = TimeUtil::ConvertToLocal(lastClaim).Date().AddDays(1);
    return TimeUtil::ToUnixTimestamp(nextDay + TimeSpan::FromSeconds(startHour * 3600));
}

// Reminds the player each morning of the next two weeks.
void DailyBonusModel::ScheduleNotifications() {
    if (!IsUnlocked())
        return;

    constexpr int Notifications = 14, MinutesAfterHour = 7;
    // Converts to the device's clock, which triggers the notifications and may be wrong.
    auto notificationHour = GameTime::ConvertNotificationTime(GetNextClaimTimestamp(NotificationHour));
    auto firstTime = notificationHour + TimeSpan::FromSeconds(MinutesAfterHour * 60);
    for (int day = 0; day < Notifications; ++day)
        GameNotificationsManager::ScheduleNotification(Words::Translate("Daily Bonus/daily_bonus_notification_title"),
                                                       Words::Translate("Daily Bonus/daily_bonus_notification_body"),
                                                       firstTime.AddDays(day));
}

MODEL(DailyBonusModel)
PART_OF_USER_DATA(DailyBonus, DailyBonus)
