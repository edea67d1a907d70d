#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>

// A chest for everybody who has helped the team to so many points.
struct KittyTeamReward {
    int32_t points = 0;
    std::vector<Reward> rewards;
    RECORD(KittyTeamReward, points, rewards)
};

// What a place in the team wins, down to the last one that it is for (from 1).
struct KittyEventUserReward {
    int32_t toPosition = 0;
    std::optional<Reward> reward;
    int32_t rewardIndex = 0;
    RECORD(KittyEventUserReward, toPosition, reward, rewardIndex)
};

// The yarn that a team winds together. Its id is above 0 once the player's team takes part with the player.
struct KittyEvent {
    int64_t id = 0, liveEventId = 0, endTimestamp = 0;
    int32_t unlockLevel = 0, previewLevel = 7;
    std::vector<int32_t> claimedRewards;  // places in teamRewards that the player has opened
    std::vector<KittyTeamReward> teamRewards;
    std::vector<KittyEventUserReward> individualRewards;
    std::vector<LeaderboardUser> users;  // the team
    int32_t points = 0;                  // of the team
    RECORD(KittyEvent, id, liveEventId, endTimestamp, unlockLevel, previewLevel, claimedRewards, teamRewards, individualRewards, users,
           points)
};

struct KittyEventResponse {
    std::optional<KittyEvent> kittyEvent;
    RECORD(KittyEventResponse, kittyEvent)
};

struct JoinKittyEventEventRequest : BaseServerRequest<JoinKittyEventEventRequest, KittyEventResponse> {
    static constexpr std::string_view Url = "/kitty_event/join";
    int64_t liveEventId = 0, guildId = 0;
    RECORD(JoinKittyEventEventRequest, liveEventId, guildId)
};

struct UpdateKittyEventPointsResponse {
    int32_t newTeamPoints = 0;
    RECORD(UpdateKittyEventPointsResponse, newTeamPoints)
};

struct UpdateKittyEventPointsRequest : BaseServerRequest<UpdateKittyEventPointsRequest, UpdateKittyEventPointsResponse> {
    static constexpr std::string_view Url = "/kitty_event/update_points";
    int64_t leaderboardId = 0;
    int32_t newPoints = 0, clientPoints = 0;
    RECORD(UpdateKittyEventPointsRequest, leaderboardId, newPoints, clientPoints)
};

struct ClaimKittyEventRewardResponse {
    bool success = false;
    RECORD(ClaimKittyEventRewardResponse, success)
};

struct ClaimKittyEventRewardRequest : BaseServerRequest<ClaimKittyEventRewardRequest, ClaimKittyEventRewardResponse> {
    static constexpr std::string_view Url = "/kitty_event/claim_reward";
    int64_t leaderboardId = 0;
    std::vector<int32_t> rewards;  // the place of one in teamRewards
    RECORD(ClaimKittyEventRewardRequest, leaderboardId, rewards)
};

struct FetchKittyEventRequest : BaseServerRequest<FetchKittyEventRequest, KittyEventResponse> {
    static constexpr std::string_view Url = "/kitty_event/fetch";
    int64_t leaderboardId = 0;
    RECORD(FetchKittyEventRequest, leaderboardId)
};

struct FinishKittyEventEventResponse {
    bool success = true;
    RECORD(FinishKittyEventEventResponse, success)
};

struct FinishKittyEventEventRequest : BaseServerRequest<FinishKittyEventEventRequest, FinishKittyEventEventResponse> {
    static constexpr std::string_view Url = "/kitty_event/finish";
    int64_t leaderboardId = 0;
    RECORD(FinishKittyEventEventRequest, leaderboardId)
};
