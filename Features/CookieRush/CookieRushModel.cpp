#include "Features/CookieRush/CookieRushModel.h"

#include "Communication/RestService.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/LiveEvents/EventSyncOrder.h"
#include "Model/ModelOrder.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Utility/Time/Millis.h"

CookieRushModel::CookieRushModel()
    : BaseModel({"cookieRush", "CookieRushShownFirstTime", "CookieRushClientPointsKey", RewardSource::CookieRush, false},
                "CookieRushEventSeen") {}

// ---- Levels

void CookieRushModel::PrepareLevel(LevelConfig& config) {
    bool isBonus = config.LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus;
    config.LevelLiveEvents.EnabledCookieRush = IsJoined() && !IsFinished() && !isBonus;
}

void CookieRushModel::OnLevelFinished(const LevelFinishedArgs& args) {
    ClaimLifeReward = false;
    if (args.Won)
        StartRoutine(AddPointsForWin(args.GetCookieRushPoints()));
}

// ---- Server

static CompetitionRecord CreateRecord(CookieRush newRush) {
    auto rush = std::make_shared<CookieRush>(std::move(newRush));
    bool isJoined = rush->id > 0;
    CompetitionRecord record{.id = rush->id,
                             .endTimestamp = isJoined ? rush->leaderboardEndTimestamp : rush->eventEndTimestamp,
                             .unlockLevel = rush->unlockLevel,
                             .previewLevel = rush->previewLevel};

    for (auto& user : rush->users)
        record.AddUser(user);
    for (auto& prize : rush->rewards)
        record.prizes.push_back({prize.toPosition, prize.rewards});
    record.message = std::move(rush);
    return record;
}

void CookieRushModel::UpdateEvent(std::optional<CookieRush> newRush) {
    std::optional<CompetitionRecord> record;
    if (newRush)
        record = CreateRecord(std::move(*newRush));

    bool isUpdated = SetRecord(std::move(record));
    if (!isUpdated)
        return;

    bool gotLifeReward = GiveJoiningGift(LifeReward(), RewardSource::CookieRushStarted);
    if (gotLifeReward)
        ClaimLifeReward = true;
    LeaderboardUpdated.Raise();
}

Routine CookieRushModel::JoinEvent(int32_t initialPoints) {
    auto answer = co_await JoinCookieRushRequest{.currentLevel = LastLevelWon(), .initialPoints = initialPoints}.Send();
    if (answer && answer->cookieRush)
        UpdateEvent(std::move(answer->cookieRush));
    AnalyticsTracker::LogEvent("JoinCookieRush");
}

Routine CookieRushModel::FetchLeaderboards() {
    if (!Record())
        co_return;
    auto answer = co_await FetchCookieRushRequest{.leaderboardId = Record()->id, .totalClientPoints = CachedClientPoints()}.Send();
    if (answer && answer->cookieRush)
        UpdateEvent(std::move(answer->cookieRush));
    AnalyticsTracker::LogEvent("FetchCookieRush");
}

Routine CookieRushModel::UpdateLeaderboardPoints(int32_t amountToAdd) {
    int32_t total = AddPoints(amountToAdd);
    auto answer =
        co_await UpdateCookieRushPointsRequest{.leaderboardId = Record()->id, .newPoints = EarnedPoints, .clientTotalPoints = total}.Send();
    if (answer && answer->cookieRush)
        UpdateEvent(std::move(answer->cookieRush));
    AnalyticsTracker::LogEvent("UpdateCookieRushPoints", {{"points", amountToAdd}});
}

Routine CookieRushModel::SendFinish(int64_t id, FinalPlace place) {
    AnalyticsTracker::LogEvent("FinishCookieRush", {{"position", place.position}, {"size", place.players}});
    co_await FinishCookieRushRequest{.leaderboardId = id}.Send();
    if (place.position == 0)
        FirstPlaceWon.Raise();
}

// ---- Notifications

void CookieRushModel::ScheduleNotifications() {
    if (!IsJoined())
        return;

    constexpr int64_t MinutesBefore = 30;
    GameNotificationsManager::RemindAt(EndTimestamp() - MinutesBefore * Millis::Minute, "CookieRush/cookie_rush_mid_min_end_title",
                                       "CookieRush/cookie_rush_mid_min_end_body", {std::to_string(MinutesBefore)});
    GameNotificationsManager::RemindAt(EndTimestamp(), "CookieRush/cookie_rush_end_title", "CookieRush/cookie_rush_end_body");
}

MODEL(CookieRushModel)
LIVE_EVENT(CookieRushModel, CookieRush)
NOTIFICATION_BADGE(
    CookieRush,
    [](auto& badge) {
        badge.Follow(CookieRushModel::Instance().SeenUpdated);
        badge.Follow(CookieRushModel::Instance().LeaderboardUpdated);
    },
    [] { return CookieRushModel::Instance().GetBadge(); })
