#include "Records/Leaderboards/LeaderboardMessages.h"

#include "Server/Guilds/Guilds.h"
#include "Server/Messages/Users.h"
#include "Server/Population.h"
#include "Utility/Time/Millis.h"

#include <algorithm>

namespace {
constexpr size_t Rows = 100;  // in each list

// The ranking of all players, real and invented ones.
class Ranking {
public:
    explicit Ranking(RequestContext& context)
        : _guilds(context),
          _now(context.now),
          _standings(Population::Instance().Standings(context.now)) {
        for (auto& row : context.database.Query(
                 "SELECT id, username, battlePassEndTimestamp, imgId, frameId, badgeId, points, coalesce((SELECT leagues.points "
                 "FROM leagues WHERE userId = id AND end > ?), 0) AS solitaireLeaguePoints FROM standings",
                 {context.now})) {
            auto& player = _players[row["id"].AsInteger()];
            FromJson(row, player);
            FromJson(row, player.userMsg);
            _standings.push_back({player.userMsg.id, player.points, player.solitaireLeaguePoints});
        }
    }

    LeaderboardUser Describe(int64_t id) const {
        auto player = _players.find(id);
        auto row = player != _players.end() ? player->second : Population::Instance().Find(id, _now).value();
        _guilds.SetGuildOf(row.userMsg);
        return row;
    }

    // Returns the best players first. Sets `place` to the place of the player `id`, counted from 1.
    template <class Filter>
    std::vector<LeaderboardUser> List(int64_t id, int32_t& place, Filter isIncluded) const {
        std::vector<Standing> standings;
        std::copy_if(_standings.begin(), _standings.end(), std::back_inserter(standings),
                     [&](auto& entry) { return isIncluded(entry.id); });

        auto own = *std::find_if(standings.begin(), standings.end(), [&](auto& entry) { return entry.id == id; });
        auto betterPlayers = std::count_if(standings.begin(), standings.end(), [&](auto& entry) { return entry.IsAbove(own); });
        place = 1 + static_cast<int32_t>(betterPlayers);

        auto end = standings.begin() + static_cast<ptrdiff_t>(std::min(Rows, standings.size()));
        std::partial_sort(standings.begin(), end, standings.end(), [](auto& a, auto& b) { return a.IsAbove(b); });
        std::vector<LeaderboardUser> rows;
        std::transform(standings.begin(), end, std::back_inserter(rows), [&](auto& entry) { return Describe(entry.id); });
        return rows;
    }

private:
    Guilds _guilds;
    int64_t _now;
    std::vector<Standing> _standings;
    std::map<int64_t, LeaderboardUser> _players;
};

// Returns the players with the most first places in competitions, real and invented ones. Their points are the sum of all first places.
std::vector<HallOfFameLeaderboardUser> ListHallOfFame(RequestContext& context, const Ranking& ranking) {
    auto rows = Population::Instance().HallOfFame(Rows, context.now);
    for (auto& [id, firstPlaces] : FindWinners(context.database)) {
        auto& row = rows.emplace_back();
        static_cast<LeaderboardUser&>(row) = ranking.Describe(id);
        FromJson(firstPlaces, row);
        row.points = 0;
        for (auto& count : firstPlaces.Items())
            row.points += static_cast<int32_t>(count.AsInteger());
    }

    std::sort(rows.begin(), rows.end(), LeaderboardUser::SortCupLeaderboardUserByPoints);
    rows.resize(std::min(Rows, rows.size()));
    return rows;
}

// Returns the rankings of all players and guilds, those of the player's country, and the hall of fame.
FetchLeaderboardResponse Fetch(RequestContext& context, const FetchLeaderboardRequest&) {
    // All real players and their guilds count as players of this country.
    auto& people = Population::Instance();
    auto& country = people.FindCountry(ReadLoginSettings().userProperties->country);
    auto isPlayerInCountry = [&](int64_t id) { return !Population::IsInvented(id) || &people.CountryOf(id) == &country; };
    auto isTeamInCountry = [&](int64_t id) { return !Population::IsInvented(id) || &people.CountryOfTeam(id) == &country; };

    Ranking ranking(context);
    LeaderboardData data;
    data.countryCode = country.code;
    data.countryName = country.name;
    data.globalLeaderboards = ranking.List(context.userId, data.globalPosition, [](int64_t) { return true; });
    data.countryLeaderboards = ranking.List(context.userId, data.localPosition, isPlayerInCountry);
    data.me = ranking.Describe(context.userId);

    data.hallOfFame = ListHallOfFame(context, ranking);
    Guilds guilds(context);
    for (auto& row : data.hallOfFame)  // the rows of the other rankings already have the players' guilds
        guilds.SetGuildOf(row.userMsg);

    for (auto& team : guilds.Rank()) {
        if (data.globalTeamLeaderboards.size() < Rows)
            data.globalTeamLeaderboards.push_back(team);
        if (data.countryTeamLeaderboards.size() < Rows && isTeamInCountry(team.id))
            data.countryTeamLeaderboards.push_back(team);
    }
    return {std::move(data)};
}

// Counts a level that the player has won. The points are the number of won levels of the journey. The game sends this total, so if a report
// gets lost, the next one makes up for it. The wins also include levels of the league, which comes after the journey. They are counted
// report by report, so there are at least as many wins as points.
UpdateLeaderboardPointsResponse UpdatePoints(RequestContext& context, const UpdateLeaderboardPointsRequest& request) {
    constexpr int32_t Highest = 100'000;  // more than any player can reach
    for (int32_t number : {request.totalLevelsWon, request.currentStreak, request.savedCards})
        if (number < 0 || number > Highest)
            throw HttpError{400};

    context.database.Query(
        "INSERT INTO statistics(userId, points, wins, firstWins, longestStreak, savedCards) VALUES(?1, ?2, max(1, ?2), ?3, ?4, ?5) "
        "ON CONFLICT DO UPDATE SET points = ?2, wins = max(wins + 1, ?2),"
        "firstWins = firstWins + ?3, longestStreak = max(longestStreak, ?4), savedCards = min(savedCards + ?5, 1000000000)",
        {context.userId, request.totalLevelsWon, request.firstWin ? 1 : 0, request.currentStreak, request.savedCards});
    context.database.Query("INSERT INTO wonDays(userId, day, won) VALUES(?, ?, 1) ON CONFLICT DO UPDATE SET won = won + 1",
                           {context.userId, context.now / Millis::Day});
    return {.success = true};
}

// Players who have registered with an older version may have no statistics yet. Their points are read from their saved document.
const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS statistics("
    "userId INTEGER PRIMARY KEY, points INTEGER, wins INTEGER, firstWins INTEGER, longestStreak INTEGER, savedCards INTEGER);"
    "CREATE TABLE IF NOT EXISTS wonDays(userId INTEGER, day INTEGER, won INTEGER, PRIMARY KEY(userId, day)) WITHOUT ROWID;"
    "DROP VIEW IF EXISTS savedLevels;"
    "CREATE VIEW savedLevels AS SELECT id AS userId, coalesce(iif(json_valid(data),"
    "min(max(CAST(json_extract(data, '$.ProgressionData.wonLevel') AS INTEGER), 0), 100000), 0), 0) AS levels FROM players;"
    "DROP VIEW IF EXISTS standings;"
    "CREATE VIEW standings AS SELECT players.*, wins, firstWins, longestStreak, savedCards,"
    "coalesce(points, (SELECT levels FROM savedLevels WHERE userId = players.id)) AS points "
    "FROM players LEFT JOIN statistics ON userId = players.id;",
    {MayRunTwice<&Fetch>(), CountsOnce<&UpdatePoints>()});
}  // namespace
