#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Guilds/GuildInfo.h"
#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

// The prize that each member gets for the team's place. It is for the places from the previous prize's toPosition + 1 up to toPosition. The
// best place is 1.
struct TeamBattleReward {
    int32_t toPosition = 0;
    std::optional<Reward> reward;
    RECORD(TeamBattleReward, toPosition, reward)
};

// The prize for a member's place within the player's own team. toPosition means the same as in TeamBattleReward.
struct TeamBattleIndividualReward {
    int32_t toPosition = 0;
    std::optional<Reward> reward;
    int32_t rewardIndex = 0;
    RECORD(TeamBattleIndividualReward, toPosition, reward, rewardIndex)
};

struct TeamBattleLeaderboardEntry {
    GuildInfo guildInfo;
    int32_t points = 0;
    RECORD(TeamBattleLeaderboardEntry, guildInfo, points)

    // Returns whether a is ranked above b.
    static bool CompareByPoints(const TeamBattleLeaderboardEntry& a, const TeamBattleLeaderboardEntry& b) {
        return a.points != b.points ? a.points > b.points : a.guildInfo.id < b.guildInfo.id;
    }
};

// A competition between teams. Its id is only above 0 if the player takes part.
struct TeamBattle {
    int64_t id = 0, liveEventId = 0;
    int32_t unlockLevel = 0, previewLevel = 7;
    int64_t endTimestamp = 0;
    int32_t currentPosition = 0;  // place of the player's own team, counted from 1
    std::vector<TeamBattleReward> teamRewards;
    std::vector<TeamBattleIndividualReward> individualRewards;
    std::vector<TeamBattleLeaderboardEntry> teams;
    std::vector<LeaderboardUser> users;  // the members of the player's own team
    RECORD(TeamBattle, id, liveEventId, unlockLevel, previewLevel, endTimestamp, currentPosition, teamRewards, individualRewards, teams,
           users)
};

struct JoinTeamBattleResponse {
    std::optional<TeamBattle> teamBattle;
    bool alreadyCreated = false;  // the player had joined before, so startPoints weren't counted
    RECORD(JoinTeamBattleResponse, teamBattle, alreadyCreated)
};

struct JoinTeamBattleRequest : BaseServerRequest<JoinTeamBattleRequest, JoinTeamBattleResponse> {
    static constexpr std::string_view Url = "/live_events/team_battle/join";
    int64_t liveEventId = 0, guildId = 0;
    int32_t startPoints = 0;
    RECORD(JoinTeamBattleRequest, liveEventId, guildId, startPoints)
};

struct UpdateTeamBattlePointsResponse {
    bool success = true;
    RECORD(UpdateTeamBattlePointsResponse, success)
};

struct UpdateTeamBattlePointsRequest : BaseServerRequest<UpdateTeamBattlePointsRequest, UpdateTeamBattlePointsResponse> {
    static constexpr std::string_view Url = "/live_events/team_battle/update_points";
    int64_t teamBattleId = 0, guildId = 0;
    int32_t newPoints = 0, clientPoints = 0;
    RECORD(UpdateTeamBattlePointsRequest, teamBattleId, guildId, newPoints, clientPoints)
};

struct FetchTeamBattleResponse {
    std::optional<TeamBattle> teamBattle;
    RECORD(FetchTeamBattleResponse, teamBattle)
};

struct FetchTeamBattleRequest : BaseServerRequest<FetchTeamBattleRequest, FetchTeamBattleResponse> {
    static constexpr std::string_view Url = "/live_events/team_battle/fetch";
    int64_t leaderboardId = 0;
    RECORD(FetchTeamBattleRequest, leaderboardId)
};

struct FinishTeamBattleResponse {
    bool success = true;
    RECORD(FinishTeamBattleResponse, success)
};

struct FinishTeamBattleRequest : BaseServerRequest<FinishTeamBattleRequest, FinishTeamBattleResponse> {
    static constexpr std::string_view Url = "/live_events/team_battle/finish";
    int64_t leaderboardId = 0;
    RECORD(FinishTeamBattleRequest, leaderboardId)
};
