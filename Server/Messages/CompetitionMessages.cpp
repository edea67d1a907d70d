#include "Records/Competitions/SolitaireCupMessages.h"
#include "Records/Competitions/SolitaireLeagueMessages.h"
#include "Server/CompetitionGroups.h"
#include "Server/Messages/Users.h"
#include "Utility/Random/Random.h"

#include <algorithm>

namespace {
constexpr const char *Cup = "solitaireCup", *League = "solitaireLeague";

void DescribeMore(const SolitaireLeague&, const Competitor&, LeaderboardUser&) {}

// Invented players win in a row, too, and lose now and then.
void DescribeMore(const SolitaireCup& cup, const Competitor& player, CupLeaderboardUser& row) {
    constexpr int32_t LosesAfter = 6;  // levels
    auto& ladder = cup.scoreMultipliers;
    if (ladder.empty())
        return;
    size_t streak = 0;
    FreeRandom random(static_cast<uint64_t>(row.userMsg.id + player.levelsWon));
    while (streak < static_cast<size_t>(player.levelsWon) && streak + 1 < ladder.size() && random.Range(0, LosesAfter) > 0)
        ++streak;
    row.scoreMultiplier = ladder[streak];
}

// What the player hears of it now: rows and place once they take part.
template <class Competition>
std::optional<Competition> Describe(Question& question, const char* event) {
    CompetitionGroups groups(question, event);
    auto group = groups.Find();
    if (!group)
        return std::nullopt;
    ChooseGifts(group->record, question.hasAlbum);
    Competition competition;
    FromJson(group->record, competition, {.refuseUnknown = true});
    competition.id = group->id;
    competition.endTimestamp = group->end;
    auto players = groups.List(*group);
    for (auto& player : players) {
        auto& row = competition.users.emplace_back();
        static_cast<LeaderboardUser&>(row) = player.user;
        DescribeMore(competition, player, row);
        FromJson(player.details, row);
    }
    competition.currentPosition = static_cast<int32_t>(FindPlace(players, question.userId));
    return competition;
}

SolitaireCupResponse JoinCup(Question& question, const JoinLodestoneCupRequest& request) {
    CompetitionGroups(question, Cup).Join(request.currentLevel, request.initialPoints);
    return {Describe<SolitaireCup>(question, Cup)};
}

SolitaireCupResponse UpdateCup(Question& question, const UpdateLodestoneCupPointsRequest& request) {
    auto details = Json::Object();
    details.Set("scoreMultiplier", std::max(1, request.scoreMultiplier));
    CompetitionGroups(question, Cup).Report(request.leaderboardId, {request.newPoints, request.clientPoints, std::move(details)});
    return {Describe<SolitaireCup>(question, Cup)};
}

FetchLodestoneCupResponse FetchCup(Question& question, const FetchLodestoneCupRequest& request) {
    CompetitionGroups(question, Cup).Report(request.leaderboardId, {.totalPoints = request.totalClientPoints});
    return {Describe<SolitaireCup>(question, Cup)};
}

FinishLodestoneCupResponse FinishCup(Question& question, const FinishLodestoneCupRequest& request) {
    bool isFinished = CompetitionGroups(question, Cup).Finish(request.leaderboardId);
    return {isFinished, Describe<SolitaireCup>(question, Cup)};
}

SolitaireLeagueResponse JoinLeague(Question& question, const JoinSolitaireLeagueRequest& request) {
    CompetitionGroups(question, League).Join(request.currentLevel, request.initialPoints);
    return {Describe<SolitaireLeague>(question, League)};
}

SolitaireLeagueResponse UpdateLeague(Question& question, const UpdateSolitaireLeaguePointsRequest& request) {
    CompetitionGroups(question, League).Report(request.leaderboardId, {request.newPoints, request.clientTotalPoints});
    return {Describe<SolitaireLeague>(question, League)};
}

SolitaireLeagueResponse FetchLeague(Question& question, const FetchSolitaireLeagueRequest& request) {
    CompetitionGroups(question, League).Report(request.leaderboardId, {.totalPoints = request.totalClientPoints});
    return {Describe<SolitaireLeague>(question, League)};
}

FinishSolitaireLeagueResponse FinishLeague(Question& question, const FinishSolitaireLeagueRequest& request) {
    bool isFinished = CompetitionGroups(question, League).Finish(request.leaderboardId);
    return {isFinished, Describe<SolitaireLeague>(question, League)};
}

// Only joining counts anew each time that it is said; all else may be said again, and the rows are those of the moment.
const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS competitionGroups("
    "id INTEGER PRIMARY KEY, event TEXT, run INTEGER, end INTEGER, firstPlaces TEXT, about TEXT);"
    "CREATE TABLE IF NOT EXISTS competitors("
    "groupId INTEGER, userId INTEGER, points INTEGER, told INTEGER, login INTEGER, details TEXT, place INTEGER,"
    "PRIMARY KEY(groupId, userId)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS competitorsByUser ON competitors(userId);",
    {CountsOnce<&JoinCup>(), MayRunTwice<&UpdateCup>(), MayRunTwice<&FetchCup>(), MayRunTwice<&FinishCup>(), CountsOnce<&JoinLeague>(),
     MayRunTwice<&UpdateLeague>(), MayRunTwice<&FetchLeague>(), MayRunTwice<&FinishLeague>()});

template <class Competition>
void AddTo(Json& response, Question& question, const char* event) {
    if (auto competition = Describe<Competition>(question, event))
        response.Set(event, Json::Parse(ToJson(*competition, {.omitNull = true})));
}
}  // namespace

void DescribeCompetitions(Question& question, const LiveEventSyncRequest& request, Json& response) {
    if (request.syncSolitaireCup)
        AddTo<SolitaireCup>(response, question, Cup);
    if (request.syncSolitaireLeague)
        AddTo<SolitaireLeague>(response, question, League);
}
