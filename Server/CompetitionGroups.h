#pragma once

#include "Records/User/User.h"
#include "Server/LiveEvents.h"
#include "Server/Messages.h"

// A group of players who compete with each other until its end.
struct CompetitionGroup {
    int64_t id = 0;               // the time when the first player joined; 0 if there is no player yet
    int64_t run = 0, runEnd = 0;  // start and end of the event's run
    int64_t start = 0, end = 0;   // the levels that invented players win between these times count
    Json record;                  // settings of the event that the game gets, from events.json
    CompetitionRules rules;
    std::vector<int64_t> people;  // ids of the invented players, see Population
    RECORD(CompetitionGroup, id, run, runEnd, start, end, record, rules, people)
};

struct Competitor {
    LeaderboardUser user;
    int32_t levelsWon = 0;  // since the start of the group; only set for invented players
    int64_t joined = 0;
    int64_t arrived = 0;  // when the player reached the finish of a race; 0 if not yet
    Json details;         // further values of a real player, such as {"scoreMultiplier": 5}
};

constexpr int32_t MaxPoints = 1'000'000;  // more than any player can win
void CheckPoints(int32_t points);          // throws HttpError if the points are below 0 or above MaxPoints

// The points that a player reports after a level. If newPoints is 0, the report only tells the server the player's total.
struct CompetitionReport {
    int32_t newPoints = 0, totalPoints = 0;
    Json details;
};

// What all competitions of the calendar have in common: who plays against whom, and who has how many points. The records and requests of
// each competition are in Server/Messages.
class CompetitionGroups {
public:
    CompetitionGroups(RequestContext& context, const char* event) : _context(context), _event(event) {}

    // Returns the player's own group until the prize has been collected, however long that takes. Otherwise returns a group with the id 0
    // that the player can join, or nothing if there is no event now.
    std::optional<CompetitionGroup> FindGroupOrInvitation() const;
    // Players who join within the same hour get into one group. Players who already have a group keep it.
    void Join(int32_t wonLevels, int32_t points) const;
    // For events without joining and without prizes. Returns the player's group in this run, even if the run is over. During the run,
    // players without a group are added to one.
    std::optional<CompetitionGroup> FindOrJoin(int64_t run, int32_t wonLevels) const;
    void FinishIfOver() const;  // for the events of FindOrJoin(): no request finishes them, but first places must be counted
    // Counts the points of a player. Reports may arrive twice, in the wrong order, or not at all. The total shows which report is
    // newer, and makes up for lost ones. Reports after the end are ignored.
    void Report(int64_t groupId, const CompetitionReport& report) const;
    // Stores that the player has collected the prize, and the player's place at that time. Returns false if the competition isn't over yet.
    // The player can't join the same run again.
    bool Finish(int64_t groupId) const;

    std::vector<Competitor> ListPlayers(const CompetitionGroup& group) const;  // the best player first

private:
    std::optional<CompetitionGroup> FindJoinedGroup() const;
    bool IsOver(const CompetitionGroup& group) const;
    CompetitionGroup FindOrCreateGroup(CompetitionGroup group, int32_t wonLevels) const;

    RequestContext& _context;
    const char* _event;
};

size_t FindPlace(const std::vector<Competitor>& competitors, int64_t userId);  // counted from 0
