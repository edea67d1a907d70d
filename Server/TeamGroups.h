#pragma once

#include "Records/Guilds/GuildInfo.h"
#include "Server/LiveEvents.h"
#include "Server/Messages.h"

// An invented player in a competing team. What is won before or after isn't the team's.
struct TeamMate {
    int64_t id = 0, since = 0, until = 0;  // 0: still there
    RECORD(TeamMate, id, since, until)
};

struct CompetingTeam {
    int64_t guildId = 0;
    std::vector<TeamMate> mates;
    RECORD(CompetingTeam, guildId, mates)
};

// Teams who compete with each other until the end; or one that has a goal of its own.
struct TeamGroup {
    int64_t id = 0;            // 0: the player could join
    int64_t run = 0, end = 0;  // of the event
    Json record;               // what players hear of it besides
    CompetitionRules rules;
    std::vector<CompetingTeam> teams;
    RECORD(TeamGroup, id, run, end, record, rules, teams)
};

struct TeamStanding {
    GuildInfo guild;  // without its members
    int32_t points = 0;
};

// What all events share in which teams compete: who meets whom, and who has how many points. A player's own points last as long
// as the event; the team keeps what was won for it, also by those who leave.
class TeamGroups {
public:
    TeamGroups(Question& question, const char* event) : _question(question), _event(event) {}

    // The one of the player's team until the player has collected there, however long that takes; otherwise the one that can be
    // joined. Whoever leaves the team afterwards has lost what was due.
    std::optional<TeamGroup> Find();
    enum class Joining : uint8_t { Refused, First, Again };  // again: with another team, or on another device
    Joining Join(int64_t run, int64_t guildId, int32_t points);
    // As in CompetitionGroups: reports may come twice, too late or never. False: the player doesn't take part there.
    bool Report(int64_t groupId, int32_t newPoints, int32_t totalPoints);
    bool Finish(int64_t groupId);

    // Those who could help, with their own points: in no order.
    std::vector<LeaderboardUser> ListMembers(const TeamGroup& group) const;
    std::vector<TeamStanding> ListTeams(const TeamGroup& group) const;  // the best first
    int32_t CountTeamPoints(const TeamGroup& group) const;               // of the player's team

    // Chests that a player opens, each once in an event, whatever the team is.
    std::vector<int32_t> FindOpened(const TeamGroup& group) const;
    bool Open(const TeamGroup& group, int32_t chest);  // false: it was opened before, on another device

private:
    std::optional<TeamGroup> FindOwn();
    TeamGroup Seat(TeamGroup group, int64_t guildId);
    double LevelsADay(const TeamGroup& group, int64_t userId) const;
    std::vector<int64_t> ChooseRivals(const TeamGroup& group, int64_t guildId) const;
    void LookWhoIsThere(TeamGroup& group, int64_t guildId) const;
    const CompetingTeam& TeamOf(const TeamGroup& group) const;
    int32_t PointsOf(const TeamGroup& group, const CompetingTeam& team) const;

    Question& _question;
    const char* _event;
};
