#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>

// The chest for reaching this number of points as a team. Only members who have won some of the points get it.
struct KittyTeamReward {
    int32_t points = 0;
    std::vector<Reward> rewards;
    RECORD(KittyTeamReward, points, rewards)
};

// The prize for the places within the team from the previous prize's toPosition + 1 up to toPosition. The best place is 1.
struct KittyEventUserReward {
    int32_t toPosition = 0;
    std::optional<Reward> reward;
    int32_t rewardIndex = 0;
    RECORD(KittyEventUserReward, toPosition, reward, rewardIndex)
};

// The event Team Yarn, in which the members of a team collect points together. Its id is only above 0 if the player takes part.
struct KittyEvent {
    int64_t id = 0, liveEventId = 0, endTimestamp = 0;
    int32_t unlockLevel = 0, previewLevel = 7;
    std::vector<int32_t> claimedRewards;  // indexes in teamRewards of the chests that the player has opened
    std::vector<KittyTeamReward> teamRewards;
    std::vector<KittyEventUserReward> individualRewards;
    std::vector<LeaderboardUser> users;  // the members of the team
    int32_t points = 0;                  // of the whole team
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
    std::vector<int32_t> rewards;  // contains a single index in teamRewards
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
