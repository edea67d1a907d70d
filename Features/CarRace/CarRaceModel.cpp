#include "Features/CarRace/CarRaceModel.h"

#include "Communication/RestService.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/LiveEvents/EventSyncOrder.h"
#include "Model/ModelOrder.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Services/Preferences/UserKeystore.h"
#include "Utility/Guard.h"
#include "Utility/Time/GameTime.h"

#include <algorithm>

namespace {
constexpr size_t LaneCount = 5;
constexpr std::string_view CachedUsers = "CarRaceCachedPriorityUsers";

struct CachedUserData {
    int64_t raceId = 0;
    CarRaceModel::Lanes users;
    RECORD(CachedUserData, raceId, users)
};

const CarRaceLeaderboardUser* FindIn(const CarRaceModel::Lanes& users, int64_t id) {
    auto user = std::find_if(users.begin(), users.end(), [&](auto& user) { return user.userMsg.id == id; });
    return user != users.end() ? &*user : nullptr;
}
}  // namespace

CarRaceModel::CarRaceModel()
    : BaseModel({"carRace", "CarRaceShownFirstTime", "CarRaceClientPointsKey", RewardSource::CarRace, false}, "CarRaceEventSeen") {}

bool CarRaceModel::IsRaceEnded() const {
    if (!IsJoined())
        return false;
    if (GameTime::UtcNowTimestamp() > EndTimestamp() || (Me() && HasArrived(*Me())))
        return true;
    auto& users = Record()->users;
    return std::count_if(users.begin(), users.end(), [this](auto* user) { return HasArrived(*user); }) > 2;
}

const CompetitionPrize* CarRaceModel::OwnPrize() const { return Me() && HasArrived(*Me()) ? MatchedCompetition::OwnPrize() : nullptr; }

// ---- Lanes

CarRaceModel::Lanes CarRaceModel::LastLanes() const {
    CachedUserData kept;
    if (auto text = UserKeystore::GetString(CachedUsers); !text.empty())
        Guard("the lanes of a race", [&] { kept = FromJson<CachedUserData>(text); });
    if (!Record() || kept.raceId != Record()->id)
        kept.users.clear();
    kept.users.resize(LaneCount);
    return kept.users;
}

CarRaceModel::Lanes CarRaceModel::CurrentLanes() const {
    auto lanes = LastLanes();
    auto waiting = Race() ? Race()->users : Lanes();
    for (auto& lane : lanes) {
        auto* user = FindIn(waiting, lane.userMsg.id);
        lane = user ? *user : CarRaceLeaderboardUser();
    }
    std::erase_if(waiting, [&](auto& user) { return FindIn(lanes, user.userMsg.id); });
    std::sort(waiting.begin(), waiting.end(), [](auto& a, auto& b) {
        auto rank = [](auto& user) { return std::tuple(!user.userMsg.IsMe(), user.joinTimestamp, user.userMsg.id); };
        return rank(a) < rank(b);
    });
    for (auto user = waiting.begin(); auto& lane : lanes)
        if (lane.userMsg.id == 0 && user != waiting.end())
            lane = *user++;
    return lanes;
}

void CarRaceModel::KeepLanes() const { UserKeystore::AddString(CachedUsers, ToJson(CachedUserData{Record()->id, CurrentLanes()})); }

// ---- Server

void CarRaceModel::UpdateEvent(CarRace newRace) {
    auto race = std::make_shared<CarRace>(std::move(newRace));
    CompetitionRecord record{.id = race->id,
                             .endTimestamp = race->eventEndTimestamp,
                             .unlockLevel = race->unlockLevel,
                             .previewLevel = race->previewLevel,
                             .isAhead = [](auto& u1, auto& u2) {
                                 return CarRaceLeaderboardUser::SortByScore(static_cast<const CarRaceLeaderboardUser&>(u1),
                                                                            static_cast<const CarRaceLeaderboardUser&>(u2));
                             }};
    for (auto& user : race->users)
        record.AddUser(user);
    for (auto& band : race->rewards)
        record.prizes.push_back({band.toPosition, band.rewards});
    record.message = std::move(race);
    if (Hold(std::move(record)))
        LeaderboardUpdated.Raise();
}

Routine CarRaceModel::JoinEvent(int32_t initialPoints) {
    auto answer = co_await JoinCarRaceRequest{.currentLevel = LastLevelWon(), .initialPoints = initialPoints}.Send();
    if (answer && answer->carRace)
        UpdateEvent(std::move(*answer->carRace));
    AnalyticsTracker::LogEvent("JoinCarRaceEvent");
}

Routine CarRaceModel::FetchLeaderboards() {
    if (!IsJoined())
        co_return;
    auto answer = co_await FetchCarRaceRequest{.leaderboardId = Record()->id, .totalClientPoints = CachedClientPoints()}.Send();
    if (answer && answer->carRace) {
        UpdateEvent(std::move(*answer->carRace));
        if (IsJoined())
            KeepLanes();
    }
    AnalyticsTracker::LogEvent("FetchCarRaceLeaderboards");
}

void CarRaceModel::OnLevelFinished(const LevelFinishedArgs& args) {
    if (args.Won)
        StartRoutine(ScoreWin(args.GetCarRacePoints()));
}

Routine CarRaceModel::UpdateLeaderboardPoints(int32_t amountToAdd) {
    int32_t total = AddPoints(std::min(amountToAdd, std::max(0, TargetLevel() - CachedClientPoints())));
    auto answer =
        co_await UpdateCarRacePointsRequest{.leaderboardId = Record()->id, .newPoints = EarnedPoints, .clientTotalPoints = total}.Send();
    if (answer && answer->carRace)
        UpdateEvent(std::move(*answer->carRace));
    AnalyticsTracker::LogEvent("UpdateCarRacePoints");
}

Routine CarRaceModel::SendFinish(int64_t id, FinalPlace place) {
    AnalyticsTracker::LogEvent("FinishCarRaceEvent", {{"position", place.position}, {"cupSize", place.players}});
    // Send the points first: if the server doesn't know the last win, it thinks that the race is still running.
    co_await FetchCarRaceRequest{.leaderboardId = id, .totalClientPoints = CountedHere(id)}.Send();
    auto answer = co_await FinishCarRaceRequest{.leaderboardId = id}.Send();
    if (answer && answer->carRace && !Record())
        UpdateEvent(std::move(*answer->carRace));
    if (place.position == 0)
        FirstPlaceWon.Raise();
}

// If the answer contains no race, the current one continues.
void CarRaceModel::OnSyncResponse(const LiveEventSyncResponse& response) {
    if (auto race = response.Find<CarRace>("carRace"))
        UpdateEvent(std::move(*race));
}

// ---- Notifications

void CarRaceModel::ScheduleNotifications() {
    if (IsJoined())
        GameNotificationsManager::RemindAt(EndTimestamp(), "CarRaceEvent/car_race_end_title", "CarRaceEvent/car_race_end_body");
}

MODEL(CarRaceModel)
LIVE_EVENT(CarRaceModel, CarRace)
NOTIFICATION_BADGE(
    CarRace,
    [](auto& badge) {
        badge.Follow(CarRaceModel::Instance().SeenUpdated);
        badge.Follow(CarRaceModel::Instance().LeaderboardUpdated);
    },
    [] { return CarRaceModel::Instance().GetBadge(); })
