#pragma once

#include "Records/User/UserMessages.h"
#include "Records/Wallet/FreeLife.h"
#include "Records/Wallet/PendingReward.h"

// Requests for the gifts that wait on the server: rewards, and lives from other members of the guild.

struct FetchPendingRewardsResponse {
    std::vector<PendingReward> pendingRewards;
    RECORD(FetchPendingRewardsResponse, pendingRewards)
};

struct FetchPendingRewardsRequest : BaseServerRequest<FetchPendingRewardsRequest, FetchPendingRewardsResponse> {
    static constexpr std::string_view Url = "/user/fetch_pending_rewards";
    RECORD(FetchPendingRewardsRequest)
};

struct ClaimPendingRewardsResponse {
    std::vector<int64_t> claimedIds;
    RECORD(ClaimPendingRewardsResponse, claimedIds)
};

struct ClaimPendingRewardsRequest : BaseServerRequest<ClaimPendingRewardsRequest, ClaimPendingRewardsResponse> {
    static constexpr std::string_view Url = "/user/claim_pending_rewards";
    std::vector<int64_t> pendingRewardsIds;
    RECORD(ClaimPendingRewardsRequest, pendingRewardsIds)
};

struct FetchFreeLivesResponse {
    std::vector<FreeLife> freeLives;
    RECORD(FetchFreeLivesResponse, freeLives)
};

struct FetchFreeLivesRequest : BaseServerRequest<FetchFreeLivesRequest, FetchFreeLivesResponse> {
    static constexpr std::string_view Url = "/wallet/fetch_free_lives";
    RECORD(FetchFreeLivesRequest)
};

struct ClaimFreeLivesRequest : BaseServerRequest<ClaimFreeLivesRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/wallet/claim_free_lives";
    std::vector<int64_t> freeLivesIds;
    RECORD(ClaimFreeLivesRequest, freeLivesIds)
};
