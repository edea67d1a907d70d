#include "Records/Wallet/WalletMessages.h"

#include "Server/Messages/Users.h"

namespace {
FetchPendingRewardsResponse FetchPendingRewards(RequestContext& context, const FetchPendingRewardsRequest&) {
    return {DescribePendingRewards(context)};
}

// Returns the ids of the gifts that were claimed: only those that belong to the player, and each only once.
std::vector<int64_t> Claim(RequestContext& context, const std::vector<int64_t>& ids, const char* command) {
    std::vector<int64_t> claimed;
    for (int64_t id : ids)
        if (!context.database.Query(command, {id, context.userId}).empty())
            claimed.push_back(id);
    return claimed;
}

ClaimPendingRewardsResponse ClaimPendingRewards(RequestContext& context, const ClaimPendingRewardsRequest& request) {
    return {Claim(context, request.pendingRewardsIds, "DELETE FROM pendingRewards WHERE id = ? AND userId = ? RETURNING id")};
}

FetchFreeLivesResponse FetchFreeLives(RequestContext& context, const FetchFreeLivesRequest&) {
    FetchFreeLivesResponse response;
    for (auto& row : context.database.Query("SELECT id, fromUserId FROM freeLives WHERE userId = ? ORDER BY id", {context.userId}))
        response.freeLives.push_back({row["id"].AsInteger(), DescribeUser(context, row["fromUserId"].AsInteger())});
    return response;
}

SuccessResponse ClaimFreeLives(RequestContext& context, const ClaimFreeLivesRequest& request) {
    Claim(context, request.freeLivesIds, "DELETE FROM freeLives WHERE id = ? AND userId = ? RETURNING id");
    return {};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS pendingRewards(id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER, reward TEXT);"
    "CREATE TABLE IF NOT EXISTS freeLives(id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER, fromUserId INTEGER);",
    {MayRunTwice<&FetchPendingRewards>(), CountsOnce<&ClaimPendingRewards>(), MayRunTwice<&FetchFreeLives>(),
     CountsOnce<&ClaimFreeLives>()});
}  // namespace

std::vector<PendingReward> DescribePendingRewards(RequestContext& context) {
    std::vector<PendingReward> rewards;
    for (auto& row : context.database.Query("SELECT id, reward FROM pendingRewards WHERE userId = ? ORDER BY id", {context.userId}))
        rewards.push_back({row["id"].AsInteger(), FromJson<Reward>(row["reward"].AsText())});
    return rewards;
}
