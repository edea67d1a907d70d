#include "Records/Competitions/CarRaceMessages.h"
#include "Records/Competitions/CookieRushMessages.h"
#include "Records/Competitions/SolitaireCupMessages.h"
#include "Records/Competitions/SolitaireLeagueMessages.h"
#include "Server/CompetitionGroups.h"
#include "Server/Messages/Users.h"
#include "Utility/Random/Random.h"

#include <algorithm>

namespace {
// The name of each competition in events.json and in the response to a sync.
template <class Competition>
constexpr const char* EventOf = nullptr;
template <>
constexpr const char* EventOf<SolitaireCup> = "solitaireCup";
template <>
constexpr const char* EventOf<SolitaireLeague> = "solitaireLeague";
template <>
constexpr const char* EventOf<CarRace> = "carRace";
template <>
constexpr const char* EventOf<CookieRush> = "cookieRush";

// Sets the members that aren't the same in all competitions.
template <class Cup>
void DescribeState(Cup& cup, const CompetitionGroup& group, int32_t place) {
    cup.endTimestamp = group.end;
    cup.currentPosition = place;
}
void DescribeState(CookieRush& rush, const CompetitionGroup& group, int32_t) {
    rush.eventEndTimestamp = group.runEnd;
    rush.leaderboardEndTimestamp = group.end;
    rush.isEligibleToJoin = group.id == 0;
}
void DescribeState(CarRace& race, const CompetitionGroup& group, int32_t) {
    race.eventId = group.run;
    race.eventEndTimestamp = race.leaderboardEndTimestamp = group.end;
    race.targetLevel = group.rules.target;
    race.isEligibleToJoin = group.id == 0;
}

void DescribeRow(const CookieRush&, const Competitor&, LeaderboardUser&) {}
void DescribeRow(const CarRace&, const Competitor& player, CarRaceLeaderboardUser& row) {
    row.joinTimestamp = player.joined;
    row.finishTimestamp = player.arrived;
}
void DescribeRow(const SolitaireLeague&, const Competitor&, LeaderboardUser& row) { row.solitaireLeaguePoints = row.points; }

// Calculates the score multiplier of an invented player. It grows with the levels won in a row, so let the player lose now and then.
void DescribeRow(const SolitaireCup& cup, const Competitor& player, CupLeaderboardUser& row) {
    auto& multipliers = cup.scoreMultipliers;
    if (multipliers.empty())
        return;

    constexpr int32_t LevelsPerLoss = 6;  // on average
    FreeRandom random(static_cast<uint64_t>(row.userMsg.id + player.levelsWon));
    size_t maxStreak = std::min(static_cast<size_t>(player.levelsWon), multipliers.size() - 1);
    size_t streak = 0;
    while (streak < maxStreak && random.Range(0, LevelsPerLoss) > 0)
        ++streak;
    row.scoreMultiplier = multipliers[streak];
}

// Returns the competition as the player sees it now, or nothing if there is none. Players who don't take part yet get a group with the id
// 0. It has no players, so they only see the rules and the prizes.
template <class Competition>
std::optional<Competition> Describe(const CompetitionGroups& groups, const RequestContext& context) {
    auto group = groups.FindGroupOrInvitation();
    if (!group)
        return std::nullopt;

    ReplaceAlbumGifts(group->record, context.hasAlbum);
    Competition competition;
    FromJson(group->record, competition, {.refuseUnknown = true});
    competition.id = group->id;

    auto players = groups.ListPlayers(*group);
    for (auto& player : players) {
        auto& row = competition.users.emplace_back();
        static_cast<LeaderboardUser&>(row) = player.user;
        DescribeRow(competition, player, row);
        FromJson(player.details, row);  // values that a real player's game has sent, such as the score multiplier
    }
    size_t place = FindPlace(players, context.userId);
    DescribeState(competition, *group, static_cast<int32_t>(place));
    return competition;
}

CompetitionReport ReportOf(const UpdateLodestoneCupPointsRequest& request) {
    auto details = Json::Object();
    details.Set("scoreMultiplier", std::max(1, request.scoreMultiplier));
    return {request.newPoints, request.clientPoints, std::move(details)};
}
template <class Request>
CompetitionReport ReportOf(const Request& request) {
    return {request.newPoints, request.clientTotalPoints};
}

// The requests are the same in all competitions, except for their names.
template <class Competition, class Request>
typename Request::Response Join(RequestContext& context, const Request& request) {
    CompetitionGroups groups(context, EventOf<Competition>);
    groups.Join(request.currentLevel, request.initialPoints);
    return {Describe<Competition>(groups, context)};
}

template <class Competition, class Request>
typename Request::Response Update(RequestContext& context, const Request& request) {
    CompetitionGroups groups(context, EventOf<Competition>);
    groups.Report(request.leaderboardId, ReportOf(request));
    return {Describe<Competition>(groups, context)};
}

template <class Competition, class Request>
typename Request::Response Fetch(RequestContext& context, const Request& request) {
    CompetitionGroups groups(context, EventOf<Competition>);
    groups.Report(request.leaderboardId, {.totalPoints = request.totalClientPoints});
    return {Describe<Competition>(groups, context)};
}

template <class Competition, class Request>
typename Request::Response Finish(RequestContext& context, const Request& request) {
    CompetitionGroups groups(context, EventOf<Competition>);
    bool isFinished = groups.Finish(request.leaderboardId);
    if constexpr (std::is_same_v<Competition, CookieRush>)
        return {isFinished};  // the game gets the next competition with a sync
    else
        return {isFinished, Describe<Competition>(groups, context)};
}

// Only requests to join count each time. All others can be repeated, and their responses always contain the current ranking.
const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS competitionGroups("
    "id INTEGER PRIMARY KEY, event TEXT, run INTEGER, end INTEGER, firstPlaces TEXT, about TEXT);"
    "CREATE TABLE IF NOT EXISTS competitors("
    "groupId INTEGER, userId INTEGER, points INTEGER, told INTEGER, login INTEGER, details TEXT, place INTEGER,"
    "PRIMARY KEY(groupId, userId)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS competitorsByUser ON competitors(userId);"
    "DROP VIEW IF EXISTS leagues;"
    "CREATE VIEW leagues AS SELECT userId, points, place, end FROM competitors JOIN competitionGroups ON id = groupId "
    "WHERE event = 'solitaireLeague';",
    {CountsEachTime<&Join<SolitaireCup, JoinLodestoneCupRequest>>(), MayRunTwice<&Update<SolitaireCup, UpdateLodestoneCupPointsRequest>>(),
     MayRunTwice<&Fetch<SolitaireCup, FetchLodestoneCupRequest>>(), MayRunTwice<&Finish<SolitaireCup, FinishLodestoneCupRequest>>(),
     CountsEachTime<&Join<SolitaireLeague, JoinSolitaireLeagueRequest>>(),
     MayRunTwice<&Update<SolitaireLeague, UpdateSolitaireLeaguePointsRequest>>(),
     MayRunTwice<&Fetch<SolitaireLeague, FetchSolitaireLeagueRequest>>(),
     MayRunTwice<&Finish<SolitaireLeague, FinishSolitaireLeagueRequest>>(), CountsEachTime<&Join<CarRace, JoinCarRaceRequest>>(),
     MayRunTwice<&Update<CarRace, UpdateCarRacePointsRequest>>(), MayRunTwice<&Fetch<CarRace, FetchCarRaceRequest>>(),
     MayRunTwice<&Finish<CarRace, FinishCarRaceRequest>>(), CountsEachTime<&Join<CookieRush, JoinCookieRushRequest>>(),
     MayRunTwice<&Update<CookieRush, UpdateCookieRushPointsRequest>>(), MayRunTwice<&Fetch<CookieRush, FetchCookieRushRequest>>(),
     MayRunTwice<&Finish<CookieRush, FinishCookieRushRequest>>()});

template <class Competition>
std::optional<Competition> DescribeCurrent(RequestContext& context) {
    return Describe<Competition>({context, EventOf<Competition>}, context);
}
EVENT_ANSWER(solitaireCup, DescribeCurrent<SolitaireCup>)
EVENT_ANSWER(solitaireLeague, DescribeCurrent<SolitaireLeague>)
EVENT_ANSWER(carRace, DescribeCurrent<CarRace>)
EVENT_ANSWER(cookieRush, DescribeCurrent<CookieRush>)
EVENT_RECORD(solitaireCup, SolitaireCup)
EVENT_RECORD(solitaireLeague, SolitaireLeague)
EVENT_RECORD(carRace, CarRace)
EVENT_RECORD(cookieRush, CookieRush)
}  // namespace

// Adds the player's results in the Garden League to the profile. In most of the code, it is called solitaire league. If the player is in a
// league now, also adds the player's row with the current points.
void DescribeLeagues(RequestContext& context, GetFullProfileResponse& profile) {
    // count(nullif(place = 1, 0)) counts the first places. Without any league it is 0, while sum(place = 1) would be null.
    auto row = context.database.QueryOne(
        "SELECT coalesce(max(points), 0) AS maxGardenLeaguePoints, coalesce(sum(points), 0) AS totalGardenLeaguePoints, "
        "count(nullif(place = 1, 0)) AS gardenLeagueWon, max(iif(end > ?, points, NULL)) AS solitaireLeaguePoints "
        "FROM leagues WHERE userId = ?",
        {context.now, profile.user.id});
    FromJson(row, profile.stats);
    bool isInLeague = !row["solitaireLeaguePoints"].IsNull();
    if (!isInLeague)
        return;

    auto wonLevels = static_cast<int32_t>(profile.userJourneyLevel - 1);
    profile.gardenLeagueUser = {profile.user, wonLevels};
    FromJson(row, *profile.gardenLeagueUser);  // sets solitaireLeaguePoints
}

// Counts the first places of all players for the hall of fame. The column firstPlaces contains the name of the counter to which a
// competition belongs, such as "cupWon".
std::map<int64_t, Json> FindWinners(Database& database) {
    std::map<int64_t, Json> winners;
    for (auto& row : database.Query("SELECT userId, firstPlaces, count(*) AS won FROM competitors JOIN competitionGroups ON id = groupId "
                                    "WHERE place = 1 GROUP BY userId, firstPlaces "
                                    "UNION ALL SELECT userId, 'walkingPathWon', count(*) FROM walkingPaths WHERE hasWon GROUP BY userId")) {
        auto& counters = winners.try_emplace(row["userId"].AsInteger(), Json::Object()).first->second;
        auto& counterName = row["firstPlaces"].AsText();
        counters.Set(counterName, row["won"]);
    }
    return winners;
}
