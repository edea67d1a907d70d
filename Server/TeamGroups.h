#pragma once

#include "Records/Guilds/GuildInfo.h"
#include "Server/LiveEvents.h"
#include "Server/Messages.h"

#include <set>

// An invented player (see Population) in a competing team. Levels that the player wins before `since` or after `until` don't count for the
// team.
struct TeamMate {
    int64_t id = 0, since = 0, until = 0;  // until is 0 if the player is still in the team
    RECORD(TeamMate, id, since, until)
};

struct CompetingTeam {
    int64_t guildId = 0;
    std::vector<TeamMate> mates;
    RECORD(CompetingTeam, guildId, mates)
};

// Teams that compete with each other until the end, or a single team with a goal of its own.
struct TeamGroup {
    int64_t id = 0;            // 0 if the player hasn't joined yet
    int64_t run = 0, end = 0;  // start and end of the event's run
    Json record;               // settings of the event that the game gets, from events.json
    CompetitionRules rules;
    std::vector<CompetingTeam> teams;
    RECORD(TeamGroup, id, run, end, record, rules, teams)
};

struct TeamStanding {
    GuildInfo guild;  // without its members
    int32_t points = 0;
};

// What all events for teams have in common: who plays against whom, and who has how many points. Players keep their own points until the
// event ends. Points that were won for a team stay there, even if the player leaves it.
class TeamGroups {
public:
    TeamGroups(RequestContext& context, const char* event) : _context(context), _event(event) {}

    // Returns the group of the player's team until the player has collected the prizes there, however long that takes. Otherwise
    // returns a group with the id 0 that the player can join, or nothing if there is no event now. Players who leave the team lose
    // their prizes.
    std::optional<TeamGroup> FindGroupOrInvitation();
    enum class Joining : uint8_t { Refused, First, Again };  // Again: with another team, or on another device
    Joining Join(int64_t run, int64_t guildId, int32_t points);
    // Counts the points of a player. As in CompetitionGroups, reports may arrive twice, too late or not at all. Returns false if the
    // player doesn't take part in this group.
    bool Report(int64_t groupId, int32_t newPoints, int32_t totalPoints);
    bool Finish(int64_t groupId);

    // Returns the members of the player's team who have unlocked the event, with their own points, in no particular order.
    std::vector<LeaderboardUser> ListMembers(const TeamGroup& group) const;
    std::vector<TeamStanding> ListTeams(const TeamGroup& group) const;  // the best team first
    int32_t CountTeamPoints(const TeamGroup& group) const;              // points of the player's team

    // The chests that a player has opened. Each can be opened once in an event, even if the player changes the team.
    std::vector<int32_t> FindOpenedChests(const TeamGroup& group) const;
    bool OpenChest(const TeamGroup& group, int32_t chest);  // returns false if it was opened before on another device

private:
    std::optional<TeamGroup> FindJoinedGroup();
    std::optional<TeamGroup> FindGroupOfTeam(int64_t run, int64_t guildId) const;
    TeamGroup FindOrCreateGroup(TeamGroup group, int64_t guildId);
    double LevelsADay(const TeamGroup& group, int64_t userId) const;
    double EstimatePoints(const TeamGroup& group, const GuildInfo& guild) const;
    std::set<int64_t> FindCompetingGuilds(int64_t run) const;
    std::vector<int64_t> ChooseRivals(const TeamGroup& group, int64_t guildId) const;
    void UpdateInventedMembers(TeamGroup& group, int64_t guildId) const;
    const CompetingTeam& TeamOf(const TeamGroup& group) const;
    int32_t PointsOf(const TeamGroup& group, const CompetingTeam& team) const;

    RequestContext& _context;
    const char* _event;
};
