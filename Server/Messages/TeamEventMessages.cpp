#include "Records/Competitions/KittyEventMessages.h"
#include "Records/Competitions/TeamBattleMessages.h"
#include "Server/Guilds/Guilds.h"
#include "Server/Messages/Users.h"
#include "Server/TeamGroups.h"

#include <algorithm>

namespace {
// ---- Team Yarn

constexpr const char* Yarn = "kittyEvent";

// Returns Team Yarn as the player sees it now, or nothing if there is no such event. A player whose team doesn't take part yet only sees
// the rules and prizes.
std::optional<KittyEvent> DescribeYarn(TeamGroups& groups, const RequestContext& context) {
    auto group = groups.FindGroupOrInvitation();
    if (!group)
        return std::nullopt;

    ReplaceAlbumGifts(group->record, context.hasAlbum);
    KittyEvent yarn;
    FromJson(group->record, yarn, {.refuseUnknown = true});
    yarn.id = group->id;
    yarn.liveEventId = group->run;
    yarn.endTimestamp = group->end;
    yarn.claimedRewards = groups.FindOpenedChests(*group);

    bool hasJoined = group->id != 0;
    if (hasJoined) {
        yarn.users = groups.ListMembers(*group);
        yarn.points = groups.CountTeamPoints(*group);
    }
    return yarn;
}

KittyEventResponse JoinYarn(RequestContext& context, const JoinKittyEventEventRequest& request) {
    TeamGroups groups(context, Yarn);
    groups.Join(request.liveEventId, request.guildId, 0);
    return {DescribeYarn(groups, context)};
}

UpdateKittyEventPointsResponse UpdateYarn(RequestContext& context, const UpdateKittyEventPointsRequest& request) {
    TeamGroups groups(context, Yarn);
    bool takesPart = groups.Report(request.leaderboardId, request.newPoints, request.clientPoints);
    if (!takesPart)
        throw HttpError{404};
    return {groups.CountTeamPoints(*groups.FindGroupOrInvitation())};
}

// Players who have helped can open each chest that the team has reached.
ClaimKittyEventRewardResponse OpenChest(RequestContext& context, const ClaimKittyEventRewardRequest& request) {
    TeamGroups groups(context, Yarn);
    auto yarn = DescribeYarn(groups, context);
    if (!yarn || yarn->id != request.leaderboardId || request.rewards.size() != 1)
        return {};

    bool hasHelped = std::any_of(yarn->users.begin(), yarn->users.end(),
                                 [&](auto& user) { return user.userMsg.id == context.userId && user.points > 0; });
    int32_t chest = request.rewards.front();
    auto chestIndex = static_cast<size_t>(chest);
    bool isReached = chestIndex < yarn->teamRewards.size() && yarn->points >= yarn->teamRewards[chestIndex].points;
    if (!hasHelped || !isReached)
        return {};
    return {groups.OpenChest(*groups.FindGroupOrInvitation(), chest)};
}

KittyEventResponse FetchYarn(RequestContext& context, const FetchKittyEventRequest&) {
    TeamGroups groups(context, Yarn);
    return {DescribeYarn(groups, context)};
}

FinishKittyEventEventResponse FinishYarn(RequestContext& context, const FinishKittyEventEventRequest& request) {
    return {TeamGroups(context, Yarn).Finish(request.leaderboardId)};
}

// ---- Pillow Fight

constexpr const char* Fight = "teamBattle";

// Returns the Pillow Fight between teams as the player sees it now, or nothing if there is no such event. A player who doesn't take part
// yet only sees the rules and prizes.
std::optional<TeamBattle> DescribeFight(TeamGroups& groups, RequestContext& context) {
    auto group = groups.FindGroupOrInvitation();
    if (!group)
        return std::nullopt;

    ReplaceAlbumGifts(group->record, context.hasAlbum);
    TeamBattle fight;
    FromJson(group->record, fight, {.refuseUnknown = true});
    fight.id = group->id;
    fight.liveEventId = group->run;
    fight.endTimestamp = group->end;

    bool hasJoined = group->id != 0;
    if (!hasJoined)
        return fight;

    fight.users = groups.ListMembers(*group);
    int64_t guildId = Guilds(context).GuildOf(context.userId);
    for (auto& team : groups.ListTeams(*group)) {
        fight.teams.push_back({std::move(team.guild), team.points});
        if (fight.teams.back().guildInfo.id == guildId)
            fight.currentPosition = static_cast<int32_t>(fight.teams.size());
    }
    return fight;
}

JoinTeamBattleResponse JoinFight(RequestContext& context, const JoinTeamBattleRequest& request) {
    TeamGroups groups(context, Fight);
    auto joining = groups.Join(request.liveEventId, request.guildId, request.startPoints);
    return {DescribeFight(groups, context), joining == TeamGroups::Joining::Again};
}

UpdateTeamBattlePointsResponse UpdateFight(RequestContext& context, const UpdateTeamBattlePointsRequest& request) {
    return {TeamGroups(context, Fight).Report(request.teamBattleId, request.newPoints, request.clientPoints)};
}

FetchTeamBattleResponse FetchFight(RequestContext& context, const FetchTeamBattleRequest&) {
    TeamGroups groups(context, Fight);
    return {DescribeFight(groups, context)};
}

FinishTeamBattleResponse FinishFight(RequestContext& context, const FinishTeamBattleRequest& request) {
    return {TeamGroups(context, Fight).Finish(request.leaderboardId)};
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

std::optional<KittyEvent> DescribeCurrentYarn(RequestContext& context) {
    TeamGroups groups(context, Yarn);
    return DescribeYarn(groups, context);
}
std::optional<TeamBattle> DescribeCurrentFight(RequestContext& context) {
    TeamGroups groups(context, Fight);
    return DescribeFight(groups, context);
}
EVENT_ANSWER(kittyEvent, DescribeCurrentYarn)
EVENT_ANSWER(teamBattle, DescribeCurrentFight)
EVENT_RECORD(kittyEvent, KittyEvent)
EVENT_RECORD(teamBattle, TeamBattle)
}  // namespace
