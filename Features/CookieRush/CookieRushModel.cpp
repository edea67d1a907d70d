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
    ClaimLifeReward = false;  // the home screen only shows the gift for joining before the next level
    if (args.Won)
        StartRoutine(AddPointsForWin(args.GetCookieRushPoints()));
}

// ---- Server

// Converts the server's message to the form that all competitions share.
static CompetitionRecord CreateRecord(CookieRush newRush) {
    auto rush = std::make_shared<CookieRush>(std::move(newRush));
    bool isJoined = rush->id > 0;
    CompetitionRecord record{.id = rush->id,
                             // After joining, the player has some hours. Before that, this is the last moment to join.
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

// Replaces the competition with the server's newest description of it, or removes it if there is none. A player who has just joined gets
// unlimited lives for some time.
void CookieRushModel::UpdateEvent(std::optional<CookieRush> newRush) {
    std::optional<CompetitionRecord> record;
    if (newRush)
        record = CreateRecord(std::move(*newRush));

    bool isUpdated = SetRecord(std::move(record));
    if (!isUpdated)
        return;

    bool gotLifeReward = GiveJoiningGift(LifeReward(), RewardSource::CookieRushStarted);
    if (gotLifeReward)
        ClaimLifeReward = true;  // the player has the gift, but the home screen still has to show it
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

// Adds the points of a won level, and sends them to the server, which answers with the new ranking.
Routine CookieRushModel::UpdateLeaderboardPoints(int32_t amountToAdd) {
    int32_t total = AddPoints(amountToAdd);
    int32_t addedPoints = EarnedPoints;  // set by AddPoints, which adds nothing after the end of the competition
    auto answer =
        co_await UpdateCookieRushPointsRequest{.leaderboardId = Record()->id, .newPoints = addedPoints, .clientTotalPoints = total}.Send();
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
