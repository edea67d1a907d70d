#pragma once

#include "Records/User/User.h"
#include "Server/LiveEvents.h"
#include "Server/Messages.h"

// Players who compete with each other until the end.
struct CompetitionGroup {
    int64_t id = 0;              // when the first one joined; 0: nobody has yet
    int64_t run = 0, runEnd = 0;  // of the event
    int64_t start = 0, end = 0;   // the levels that invented players win between them count
    Json record;                 // what players hear of it besides
    CompetitionRules rules;
    std::vector<int64_t> people;  // the invented ones
    RECORD(CompetitionGroup, id, run, runEnd, start, end, record, rules, people)
};

struct Competitor {
    LeaderboardUser user;
    int32_t levelsWon = 0;  // an invented player's, since the start
    int64_t joined = 0;
    int64_t arrived = 0;  // at the finish of a race; 0: not yet
    Json details;         // what else is told about a real one: {"scoreMultiplier": 5}
};

constexpr int32_t MostPoints = 1'000'000;  // far more than anybody wins
void CheckPoints(int32_t points);           // refuses what nobody can have won

// What a player reports after a level, or only to have the own total known.
struct CompetitionReport {
    int32_t newPoints = 0, totalPoints = 0;
    Json details;
};

// The part that all competitions of the calendar share: who meets whom, and who has how many points. What their records and
// messages are called stands in Server/Messages.
class CompetitionGroups {
public:
    CompetitionGroups(Question& question, const char* event) : _question(question), _event(event) {}

    // The player's own one until its prize has been collected, however long that takes; otherwise the one that can be joined.
    std::optional<CompetitionGroup> Find() const;
    // Those who come within the hour meet in one group. Whoever has a place already keeps it.
    void Join(int32_t wonLevels, int32_t points) const;
    // For events in which everybody takes part who plays, and nobody collects anything: the player's group of that run, also
    // once it is over. Whoever has none gets a seat, as long as it runs.
    std::optional<CompetitionGroup> Enter(int64_t run, int32_t wonLevels) const;
    void FinishIfOver() const;  // nobody asks for it there, but first places count
    // Reports may arrive twice, overtake each other or get lost. The total tells which is newer, and makes good what was lost.
    // Nothing counts after the end.
    void Report(int64_t groupId, const CompetitionReport& report) const;
    // The prize is the player's. Only after the end, and with the place that the player has then. Nobody joins the same run again.
    bool Finish(int64_t groupId) const;

    std::vector<Competitor> List(const CompetitionGroup& group) const;  // the best first

private:
    std::optional<CompetitionGroup> FindOwn() const;
    bool IsOver(const CompetitionGroup& group) const;  // for the player who asks
    CompetitionGroup Seat(CompetitionGroup group, int32_t wonLevels) const;

    Question& _question;
    const char* _event;
};

size_t FindPlace(const std::vector<Competitor>& competitors, int64_t userId);  // from 0
