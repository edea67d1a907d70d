#include "Records/Competitions/KittyEventMessages.h"
#include "Records/Competitions/TeamBattleMessages.h"
#include "Server/Guilds/Guilds.h"
#include "Server/Messages/Users.h"
#include "Server/TeamGroups.h"

#include <algorithm>

namespace {
// ---- Team Yarn

constexpr const char* Yarn = "kittyEvent";

std::optional<KittyEvent> DescribeYarn(TeamGroups& groups, const Question& question) {
    auto group = groups.Find();
    if (!group)
        return std::nullopt;
    ChooseGifts(group->record, question.hasAlbum);
    KittyEvent yarn;
    FromJson(group->record, yarn, {.refuseUnknown = true});
    yarn.id = group->id;
    yarn.liveEventId = group->run;
    yarn.endTimestamp = group->end;
    yarn.claimedRewards = groups.FindOpened(*group);
    if (group->id > 0) {
        yarn.users = groups.ListMembers(*group);
        yarn.points = groups.CountTeamPoints(*group);
    }
    return yarn;
}

KittyEventResponse JoinYarn(Question& question, const JoinKittyEventEventRequest& request) {
    TeamGroups groups(question, Yarn);
    groups.Join(request.liveEventId, request.guildId, 0);
    return {DescribeYarn(groups, question)};
}

UpdateKittyEventPointsResponse UpdateYarn(Question& question, const UpdateKittyEventPointsRequest& request) {
    TeamGroups groups(question, Yarn);
    if (!groups.Report(request.leaderboardId, request.newPoints, request.clientPoints))
        throw Refusal{404};
    return {groups.CountTeamPoints(*groups.Find())};
}

// Players who have helped can open each chest that the team has reached.
ClaimKittyEventRewardResponse OpenChest(Question& question, const ClaimKittyEventRewardRequest& request) {
    TeamGroups groups(question, Yarn);
    auto yarn = DescribeYarn(groups, question);
    if (!yarn || yarn->id != request.leaderboardId || request.rewards.size() != 1)
        return {};
    auto chest = static_cast<size_t>(request.rewards.front());
    bool hasHelped = std::any_of(yarn->users.begin(), yarn->users.end(),
                                 [&](auto& user) { return user.userMsg.id == question.userId && user.points > 0; });
    if (!hasHelped || chest >= yarn->teamRewards.size() || yarn->points < yarn->teamRewards[chest].points)
        return {};
    return {groups.Open(*groups.Find(), request.rewards.front())};
}

KittyEventResponse FetchYarn(Question& question, const FetchKittyEventRequest&) {
    TeamGroups groups(question, Yarn);
    return {DescribeYarn(groups, question)};
}

FinishKittyEventEventResponse FinishYarn(Question& question, const FinishKittyEventEventRequest& request) {
    return {TeamGroups(question, Yarn).Finish(request.leaderboardId)};
}

// ---- Pillow Fight

constexpr const char* Fight = "teamBattle";

std::optional<TeamBattle> DescribeFight(TeamGroups& groups, Question& question) {
    auto group = groups.Find();
    if (!group)
        return std::nullopt;
    ChooseGifts(group->record, question.hasAlbum);
    TeamBattle fight;
    FromJson(group->record, fight, {.refuseUnknown = true});
    fight.id = group->id;
    fight.liveEventId = group->run;
    fight.endTimestamp = group->end;
    if (group->id == 0)
        return fight;
    fight.users = groups.ListMembers(*group);
    int64_t guildId = Guilds(question).GuildOf(question.userId);
    for (auto& team : groups.ListTeams(*group)) {
        fight.teams.push_back({std::move(team.guild), team.points});
        if (fight.teams.back().guildInfo.id == guildId)
            fight.currentPosition = static_cast<int32_t>(fight.teams.size());
    }
    return fight;
}

JoinTeamBattleResponse JoinFight(Question& question, const JoinTeamBattleRequest& request) {
    TeamGroups groups(question, Fight);
    auto joining = groups.Join(request.liveEventId, request.guildId, request.startPoints);
    return {DescribeFight(groups, question), joining == TeamGroups::Joining::Again};
}

UpdateTeamBattlePointsResponse UpdateFight(Question& question, const UpdateTeamBattlePointsRequest& request) {
    return {TeamGroups(question, Fight).Report(request.teamBattleId, request.newPoints, request.clientPoints)};
}

FetchTeamBattleResponse FetchFight(Question& question, const FetchTeamBattleRequest&) {
    TeamGroups groups(question, Fight);
    return {DescribeFight(groups, question)};
}

FinishTeamBattleResponse FinishFight(Question& question, const FinishTeamBattleRequest& request) {
    return {TeamGroups(question, Fight).Finish(request.leaderboardId)};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS teamCompetitors("
    "userId INTEGER, groupId INTEGER, guildId INTEGER, points INTEGER, told INTEGER, login INTEGER, hasCollected INTEGER,"
    "PRIMARY KEY(userId, groupId)) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS teamGains("
    "groupId INTEGER, guildId INTEGER, userId INTEGER, points INTEGER, PRIMARY KEY(groupId, guildId, userId)) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS teamChests("
    "event TEXT, run INTEGER, chest INTEGER, userId INTEGER, login INTEGER, PRIMARY KEY(userId, event, run, chest)) WITHOUT ROWID;",
    {MayRunTwice<&JoinYarn>(), MayRunTwice<&UpdateYarn>(), MayRunTwice<&OpenChest>(), MayRunTwice<&FetchYarn>(), MayRunTwice<&FinishYarn>(),
     MayRunTwice<&JoinFight>(), MayRunTwice<&UpdateFight>(), MayRunTwice<&FetchFight>(), MayRunTwice<&FinishFight>()});

std::optional<KittyEvent> YarnNews(Question& question) {
    TeamGroups groups(question, Yarn);
    return DescribeYarn(groups, question);
}
std::optional<TeamBattle> FightNews(Question& question) {
    TeamGroups groups(question, Fight);
    return DescribeFight(groups, question);
}
EVENT_ANSWER(kittyEvent, YarnNews)
EVENT_ANSWER(teamBattle, FightNews)
EVENT_RECORD(kittyEvent, KittyEvent)
EVENT_RECORD(teamBattle, TeamBattle)
}  // namespace
