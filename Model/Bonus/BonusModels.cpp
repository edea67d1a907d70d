#include "Model/Bonus/BonusModels.h"

#include "Model/Level/LevelModel.h"
#include "Model/Login/DynamicSettingsModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Bundles/AssetBundleManager.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Services/Preferences/UserKeystore.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/Economy/LevelHelpSettings.h"
#include "Utility/Log.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

#include <algorithm>

namespace {
constexpr int64_t Hour = 3'600'000, Day = 24 * Hour;
int WonLevels() { return ProgressionModel::Instance().WonLevels(); }
}  // namespace

// ---- factors for some time

bool OneActiveBonusReward::IsActive() const { return EndTimestamp >= GameTime::UtcNowTimestamp(); }

OneActiveBonusReward* BonusRewardsModel::GetActiveBonus(RewardType type) const {
    for (auto& bonus : Data().ActiveBonusRewards.ActiveBonusRewardsList)
        if (bonus.RewardType == type)
            return &bonus;
    return nullptr;
}

bool BonusRewardsModel::IsActive(RewardType type) const {
    auto* bonus = GetActiveBonus(type);
    return bonus && bonus->IsActive();
}

int BonusRewardsModel::AmountOr(RewardType type, int otherwise) const { return IsActive(type) ? GetActiveBonus(type)->Amount : otherwise; }

void BonusRewardsModel::AssignBonusReward(const Reward& reward) {
    auto& list = Data().ActiveBonusRewards.ActiveBonusRewardsList;
    auto* bonus = GetActiveBonus(reward.RewardType);
    if (!bonus)
        bonus = &list.emplace_back(OneActiveBonusReward{reward.RewardType, 0, 0});
    int64_t now = GameTime::UtcNowTimestamp();
    if (bonus->EndTimestamp < now) {
        bonus->EndTimestamp = now;
        bonus->Amount = reward.Amount;
    }
    bonus->EndTimestamp += TimeUtil::ToMillisFromMin(reward.Duration);
    SaveState();
}

// ---- mom's gift

bool MomsGiftModel::Unlocked() const { return WonLevels() >= MomsGiftSettings::Instance().UnlockLevel; }
int MomsGiftModel::MaxRewards() const { return MomsGiftSettings::Instance().MaxStreak(); }

MomsGiftLevelStarter MomsGiftModel::GetStartingData() const {
    auto starter = MomsGiftSettings::Instance().CreateByLevel(CurrentValue());
    starter.Enabled = Unlocked();
    return starter;
}

void MomsGiftModel::OnForcedLoseLife() {
    if (!Unlocked())
        return;
    Data().MomsGiftData.currentValue = 0;
    SaveState();
}

void MomsGiftModel::OnLevelFinished(const LevelFinishedArgs& args) {
    auto& starter = args.LevelConfig->MomsGiftLevelStarter;
    if (!starter || !starter->Enabled)
        return;
    auto& value = Data().MomsGiftData.currentValue;
    if (args.Won && value >= MaxRewards())
        return;
    if (!args.Won && value == 3)
        AnalyticsTracker::LogEvent("MomsGiftLost",
                                   {{"userLevel", args.LevelConfig->LevelProgressionStats.UserJourneyLevel}, {"value", value}});
    value = args.Won ? value + 1 : 0;
    SaveState();
}

// ---- the golden zeppelin

void SuperCopterModel::Initialize(const LoginResponse& loginResponse, UserData& data) {
    _settings = loginResponse.superCopterSettings;
    if (!_settings || data.SuperCopterState)
        return;
    data.SuperCopterState.emplace();
    SaveState();
}

bool SuperCopterModel::IsUnlocked() const { return IsEnabled() && WonLevels() >= _settings->unlockLevel; }
bool SuperCopterModel::ShowPreview() const { return _settings && !IsUnlocked() && WonLevels() >= _settings->previewLevel; }

void SuperCopterModel::OnLevelFinished(const LevelFinishedArgs& args) {
    if (!IsUnlocked())
        return;
    auto& wins = Data().SuperCopterState->Wins;
    if (args.Won)
        wins = std::min(wins + 1, std::max(wins, WinsNeeded()));
    else if (wins >= WinsNeeded())
        wins = 0;
    SaveState();
}

void SuperCopterModel::OnForcedQuit() {
    if (IsUnlocked() && IsActivated())
        Data().SuperCopterState->Wins = 0;
}

// ---- a gift a day

const DailyRewardConfigOrder* DailyBonusModel::CurrentConfig() const {
    return DailyBonusSettings::Instance().GetConfig(Data().DailyBonus.ConfigOrder);
}
bool DailyBonusModel::IsUnlocked() const {
    return DailyBonusSettings::Instance().enabled && WonLevels() >= DailyBonusSettings::Instance().unlockLevel;
}

bool DailyBonusModel::CanClaim() const {
    if (!IsUnlocked() || !GameTime::IsServerTimeInitialized())
        return false;
    int64_t last = Data().DailyBonus.LastClaimTimestamp;
    auto now = GameTime::Now();
    return last == 0 || (now.Hour() >= StartHour && !TimeUtil::AreSameDates(now, TimeUtil::ConvertToLocal(last)));
}

bool DailyBonusModel::ShouldResetConfig() const {
    auto last = TimeUtil::UnixTimeStampToDateTime(Data().DailyBonus.LastClaimTimestamp).Date();
    return GameTime::UtcNow().Date() - last > TimeSpan::FromDays(1);
}

void DailyBonusModel::ResetConfigIfNeeded() {
    if (ShouldResetConfig())
        ResetConfig();
}

void DailyBonusModel::ResetConfig() {
    auto& bonus = Data().DailyBonus;
    auto before = bonus;
    auto& settings = DailyBonusSettings::Instance();
    bonus.CurrentDay = 1;
    bonus.ConfigOrder = bonus.LastClaimTimestamp == 0 ? 1 : bonus.ConfigOrder + 1;
    if (!settings.GetConfig(bonus.ConfigOrder) && !settings.configs.empty())
        bonus.ConfigOrder = settings.configs.front().ConfigOrder;
    if (!SameRecords(before, bonus))
        SaveState();
}

DailyBonusClaimInfo DailyBonusModel::Claim() {
    auto& bonus = Data().DailyBonus;
    auto* config = CurrentConfig();
    if (!config)
        throw std::logic_error("there is no daily bonus");
    DailyBonusClaimInfo claim;
    int day = bonus.CurrentDay;
    claim.DayRewards = config->Days.at(static_cast<size_t>(day - 1)).Rewards;
    for (auto& reward : claim.DayRewards)
        reward.Assign(RewardSource::DailyBonusDay);
    if (++bonus.CurrentDay > MaxDays)
        ResetConfig();
    int total = ++bonus.TotalDays;
    bonus.LastClaimTimestamp = GameTime::UtcNowTimestamp();
    for (auto& milestone : DailyBonusSettings::Instance().milestones)
        if (milestone.Points == total && !claim.Settings)
            claim.Settings = &milestone;
    if (total >= MaxMilestoneProgress)
        bonus.TotalDays = 0;
    if (claim.Settings)
        claim.MilestoneRewards = claim.Settings->Rewards;
    for (auto& reward : claim.MilestoneRewards)
        reward.Assign(RewardSource::DailyBonusMilestone);
    AnalyticsTracker::LogEvent("DailyBonusClaim", {{"day", Compose(day)}, {"milestone", Compose(total)}});
    SaveState();
    return claim;
}

int64_t DailyBonusModel::GetNextClaimTimestamp(int startHour) const {
    int64_t last = Data().DailyBonus.LastClaimTimestamp;
    // The player's day, as in CanClaim: an evening in America is tomorrow already in Greenwich.
    auto day = TimeUtil::ConvertToLocal(last == 0 ? GameTime::UtcNowTimestamp() : last).Date().AddDays(1);
    return TimeUtil::ToUnixTimestamp(day + TimeSpan::FromSeconds(startHour * 3600));
}

void DailyBonusModel::ScheduleNotifications() {
    if (!IsUnlocked())
        return;
    auto first = GameTime::ConvertNotificationTime(GetNextClaimTimestamp(NotificationHour)) + TimeSpan::FromSeconds(7 * 60);
    for (int day = 0; day < 14; ++day)
        GameNotificationsManager::ScheduleNotification(Words::Translate("Daily Bonus/daily_bonus_notification_title"),
                                                       Words::Translate("Daily Bonus/daily_bonus_notification_body"), first.AddDays(day));
}

// ---- a few coins

int64_t DailyCoinsModel::Now() { return GameTime::UtcNowTimestamp(); }

void DailyCoinsModel::Initialize(const LoginResponse& loginResponse, UserData&) {
    _settings = loginResponse.dailyCoins;
    ModelUpdated.UnsubscribeAll();
}

bool DailyCoinsModel::IsUnlocked() const { return WonLevels() >= _settings.unlockLevel; }

bool DailyCoinsModel::IsEnabled() const {
    auto& platforms = _settings.enabledPlatforms;
    return GameTime::IsServerTimeInitialized() && _settings.enabled && IsUnlocked() &&
           std::find(platforms.begin(), platforms.end(), AssetBundleManager::Platform) != platforms.end();
}

int64_t DailyCoinsModel::NextClaimTimestamp() const {
    return Data().DailyCoinsState.lastClaimTimestamp + _settings.refreshDurationHr * Hour;
}

void DailyCoinsModel::Claim() {
    Reward().Assign(RewardSource::DailyCoins);
    auto& state = Data().DailyCoinsState;
    if (++state.index >= _settings.totalClaims) {
        state.index = 0;
        state.lastClaimTimestamp = Now();
    }
    SaveState();
    AnalyticsTracker::LogEvent("Claimed Daily Coins");
}

void DailyCoinsModel::SaveState() {
    Model::SaveState();
    ModelUpdated.Raise();
}

void DailyCoinsModel::ScheduleNotifications() {
    if (IsEnabled() && !CanClaim())
        GameNotificationsManager::ScheduleNotification(Words::Translate("LocalNotifications/free_coins_title"),
                                                       Words::Translate("LocalNotifications/free_conis_body"),
                                                       GameTime::ConvertNotificationTime(NextClaimTimestamp()));
}

// ---- opinions

namespace {
constexpr std::string_view LastOpenedFeedbackKey = "LastOpenedFeedbackKey", RateAppPopupKey = "RateMyAppShownKey";
}

void FeedbackModel::Initialize(const LoginResponse& loginResponse, UserData&) {
    _feedbackSettings = loginResponse.feedbackSettings;
    OnOpenEvent.UnsubscribeAll();
}

bool FeedbackModel::IsActive() const {
    auto& form = _feedbackSettings;
    return form && WonLevels() > form->unlockLevel && !form->url.empty() && UserKeystore::GetLong(LastOpenedFeedbackKey) < form->id &&
           ProgressionModel::Instance().NumberOfLevelsThisSession >= form->minNumberOfLevelsThisSession;
}

std::string FeedbackModel::Url() const {
    if (!_feedbackSettings)
        return {};
    return _feedbackSettings->appendUserId ? Compose(_feedbackSettings->url, UserModel::UserId()) : _feedbackSettings->url;
}

std::vector<Reward> FeedbackModel::OnOpen() {
    if (!_feedbackSettings)
        return {};
    UserKeystore::AddLong(LastOpenedFeedbackKey, _feedbackSettings->id);
    OnOpenEvent.Raise();
    AnalyticsTracker::LogEvent("FeedbackOpen", {{"id", _feedbackSettings->id}});
    auto rewards = _feedbackSettings->rewards;
    for (auto& reward : rewards)
        reward.Assign(RewardSource::Feedback);
    return rewards;
}

bool RateMyAppModel::ShouldShow() const {
    if (!_settings.enabled || WonLevels() < _settings.unlockLevel ||
        ProgressionModel::Instance().CurrentWinningStreak() < _settings.numberWinningStreaks)
        return false;
    return !UserKeystore::HasKey(RateAppPopupKey) ||
           UserKeystore::GetLong(RateAppPopupKey) + _settings.delayRateUsInDays * Day < GameTime::UtcNowTimestamp();
}

void RateMyAppModel::OnShown(bool confirmRate) {
    int64_t earlier = confirmRate ? 0 : (_settings.delayRateUsInDays - _settings.laterDelayInDays) * Day;
    UserKeystore::AddLong(RateAppPopupKey, GameTime::UtcNowTimestamp() - earlier);
}

void RateMyAppModel::OnConfirmRate() {
    AnalyticsTracker::LogEvent("RateMyGame", {{"action", "rate_us"}});
    OnShown(true);
}

void RateMyAppModel::OnLaterRate() {
    AnalyticsTracker::LogEvent("RateMyGame", {{"action", "later"}});
    OnShown(false);
}

// ---- welcome back

int WelcomeBackUtil::GetDaysPassed() {
    return static_cast<int>((GameTime::UtcNowTimestamp() - UserModel::Instance().LastLoginTimestamp) / Day);
}

bool WelcomeBackUtil::HasWelcomeBackReward() {
    return GameTime::IsServerTimeInitialized() && UserModel::Instance().LastLoginTimestamp != 0 &&
           DynamicSettingsModel::Instance().DynamicSettings.enabledWelcomeBack &&
           WonLevels() >= EconomySettings::Instance().WelcomeBackUnlockLevel && GetDaysPassed() > 0 && !GetWelcomeBackGifts().empty();
}

std::vector<Reward> WelcomeBackUtil::GetWelcomeBackGifts() {
    auto* gifts =
        EconomySettings::Instance().GetWelcomeBackRewards(GetDaysPassed(), WalletModel::Instance().GetCurrentInventoryInDollars());
    return gifts ? *gifts : std::vector<Reward>();
}
