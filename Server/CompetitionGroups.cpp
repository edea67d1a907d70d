#include "Server/CompetitionGroups.h"

#include "Server/Guilds/Guilds.h"
#include "Server/Population.h"
#include "Utility/Random/Random.h"

#include <algorithm>
#include <numeric>

namespace {
constexpr int64_t Hour = 3'600'000, Day = 24 * Hour;

// For somebody who has just got up, and is awake for fifteen hours.
double DaysToPlay(int64_t time) {
    return static_cast<double>(time / Day) + std::min(1.0, static_cast<double>(time % Day) / static_cast<double>(15 * Hour));
}

struct Gain {
    int32_t levels = 0, points = 0;
};

// What an invented player has won since the group began. Each is at another place in the row of levels.
Gain GainOf(int64_t id, const CompetitionGroup& group, int64_t time) {
    auto& people = Population::Instance();
    auto& points = group.rules.levelPoints;
    int64_t before = people.LevelsWon(id, group.start), now = people.LevelsWon(id, std::min(time, group.end));
    Gain gain{static_cast<int32_t>(now - before)};
    for (int64_t level = before; level < now; ++level)
        gain.points += points[static_cast<size_t>(level) % points.size()];
    return gain;
}

// Their days to come are known already. So the group can hold as many who will be better than somebody with so many levels a
// day as the rules want; the slower ones stand last.
std::vector<int64_t> ChoosePeople(const CompetitionGroup& group, int32_t wonLevels, int64_t now) {
    auto& rules = group.rules;
    FreeRandom random(static_cast<uint64_t>(group.id));
    auto others = static_cast<size_t>(std::max(0, rules.players - 1));
    size_t most = std::min(others, static_cast<size_t>(random.Range(rules.bestPlace, rules.worstPlace + 1) - 1));
    double perLevel =
        std::accumulate(rules.levelPoints.begin(), rules.levelPoints.end(), 0.0) / static_cast<double>(rules.levelPoints.size());
    double expected = perLevel * rules.levelsADay * DaysToPlay(group.end - now);

    std::vector<int64_t> better, slower, spare;
    for (int64_t id : Population::Instance().FindNear(wonLevels, others * 6, static_cast<uint64_t>(group.id), now)) {
        bool isBetter = GainOf(id, group, group.end).points > expected;
        auto& list = isBetter ? better : slower;
        (list.size() < (isBetter ? most : others - most) ? list : spare).push_back(id);
    }
    better.insert(better.end(), slower.begin(), slower.end());
    better.insert(better.end(), spare.begin(), spare.end());
    better.resize(std::min(others, better.size()));
    return better;
}

void Check(int32_t points) {
    constexpr int32_t Most = 1'000'000;  // far more than anybody wins
    if (points < 0 || points > Most)
        throw Refusal{400};
}

CompetitionGroup Read(const Json& row) {
    auto group = FromJson<CompetitionGroup>(row["about"].AsText());
    FromJson(row, group);  // it may have been ended since
    return group;
}
}  // namespace

std::optional<CompetitionGroup> CompetitionGroups::FindOwn() const {
    auto rows = _question.database.Ask(
        "SELECT id, end, about FROM competitionGroups JOIN competitors ON groupId = id "
        "WHERE userId = ? AND event = ? AND place IS NULL ORDER BY id LIMIT 1",
        {_question.userId, _event});
    return rows.empty() ? std::nullopt : std::optional(Read(rows[0]));
}

std::optional<CompetitionGroup> CompetitionGroups::Find() const {
    if (auto own = FindOwn())
        return own;
    auto run = LiveEvents(_question.database).Find(_event, _question.now);
    if (!run || !run->record.IsObject())
        return std::nullopt;
    return CompetitionGroup{.start = run->start, .end = run->end, .record = std::move(run->record), .rules = std::move(run->competition)};
}

// With whom one plays who joins now.
CompetitionGroup CompetitionGroups::Seat(CompetitionGroup group, int32_t wonLevels) const {
    auto& database = _question.database;
    int64_t run = group.start, now = _question.now;
    auto open = database.Ask(
        "SELECT id, end, about FROM competitionGroups WHERE event = ? AND run = ? AND id > ? "
        "AND id NOT IN (SELECT groupId FROM competitors WHERE userId = ?) "
        "AND (SELECT count(*) FROM competitors WHERE groupId = id) < json_extract(about, '$.rules.players') LIMIT 1",
        {_event, run, now - Hour, _question.userId});
    if (!open.empty())
        return Read(open[0]);

    // Ids never come again, not even on a server that has lost its file: players remember what they have collected.
    group.id = std::max(now, 1 + database.AskOne("SELECT coalesce(max(id), 0) AS id FROM competitionGroups")["id"].AsInteger());
    // The others have begun a little earlier, so nobody comes to an empty list.
    group.start = std::max(run, now - (group.end - now) / 10);
    group.people = ChoosePeople(group, wonLevels, now);
    database.Ask("INSERT INTO competitionGroups VALUES(?, ?, ?, ?, ?, ?)",
                 {group.id, _event, run, group.end, group.rules.firstPlaces, ToJson(group)});
    return group;
}

void CompetitionGroups::Join(int32_t wonLevels, int32_t points) const {
    auto group = Find();
    if (!group)
        return;
    auto* unlockLevel = group->record.Find("unlockLevel");
    if (unlockLevel && wonLevels < unlockLevel->AsInteger())
        throw Refusal{403};
    Check(points);
    if (group->id == 0)
        group = Seat(std::move(*group), wonLevels);
    // Whoever joins once more, on another device, has won another level for it.
    if (_question.now < group->end)
        _question.database.Ask(
            "INSERT INTO competitors SELECT ?1, id, ?3, ?3, lastLogin, '{}', NULL FROM players WHERE id = ?2 "
            "ON CONFLICT DO UPDATE SET points = points + ?3, told = ?3, login = excluded.login",
            {group->id, _question.userId, points});
}

void CompetitionGroups::Report(int64_t groupId, const CompetitionReport& report) const {
    Check(report.newPoints);
    Check(report.totalPoints);
    auto& database = _question.database;
    auto seats = database.Ask(
        "SELECT told, login = lastLogin AS isSameDevice FROM competitors JOIN competitionGroups ON competitionGroups.id = groupId "
        "JOIN players ON players.id = userId WHERE groupId = ? AND userId = ? AND place IS NULL AND end > ?",
        {groupId, _question.userId, _question.now});
    if (seats.empty())
        return;
    // Another device goes on from the total that it knows.
    int64_t told = seats[0]["isSameDevice"].AsInteger() != 0 ? seats[0]["told"].AsInteger() : -1;
    if (report.totalPoints > told)
        database.Ask(
            "UPDATE competitors SET points = max(points + ?3, ?4), told = ?4, login = (SELECT lastLogin FROM players WHERE id = userId) "
            "WHERE groupId = ?1 AND userId = ?2",
            {groupId, _question.userId, report.newPoints, report.totalPoints});
    if (report.totalPoints >= told && report.details.IsObject())
        database.Ask("UPDATE competitors SET details = ?3 WHERE groupId = ?1 AND userId = ?2",
                     {groupId, _question.userId, report.details.ToText()});
}

bool CompetitionGroups::Finish(int64_t groupId) const {
    auto& database = _question.database;
    if (auto group = FindOwn(); group && group->id == groupId && _question.now >= group->end)
        database.Ask("UPDATE competitors SET place = ? WHERE groupId = ? AND userId = ?",
                     {static_cast<int64_t>(1 + FindPlace(List(*group), _question.userId)), groupId, _question.userId});
    return !database.Ask("SELECT place FROM competitors WHERE groupId = ? AND userId = ? AND place > 0", {groupId, _question.userId})
                .empty();
}

std::vector<Competitor> CompetitionGroups::List(const CompetitionGroup& group) const {
    std::vector<Competitor> list;
    if (group.id == 0)
        return list;
    for (auto& row : _question.database.Ask("SELECT id, username, battlePassEndTimestamp, imgId, frameId, badgeId, points, details "
                                            "FROM competitors JOIN players ON id = userId WHERE groupId = ?",
                                            {group.id})) {
        auto& player = list.emplace_back();
        FromJson(row, player.user);
        FromJson(row, player.user.userMsg);
        player.details = Json::Parse(row["details"].AsText());
    }
    int64_t time = std::max(_question.now, group.id);  // after a restart moveClock's future is over, and who came in it isn't there
    for (int64_t id : group.people) {
        if (list.size() >= static_cast<size_t>(group.rules.players))
            break;  // the slowest have made room for real ones
        auto& player = list.emplace_back();
        player.user = Population::Instance().Find(id, time).value();
        auto gain = GainOf(id, group, time);
        player.user.points = gain.points;
        player.levelsWon = gain.levels;
    }
    Guilds guilds(_question);
    for (auto& player : list)
        guilds.ShowGuildOf(player.user.userMsg);
    std::sort(list.begin(), list.end(), [](auto& a, auto& b) { return LeaderboardUser::SortCupLeaderboardUserByPoints(a.user, b.user); });
    return list;
}

size_t FindPlace(const std::vector<Competitor>& competitors, int64_t userId) {
    auto me = std::find_if(competitors.begin(), competitors.end(), [&](auto& player) { return player.user.userMsg.id == userId; });
    return static_cast<size_t>(me - competitors.begin());
}
