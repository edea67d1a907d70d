#include "Records/Wallet/WalletMessages.h"

#include "Server/Messages/Users.h"

namespace {
FetchPendingRewardsResponse FetchPendingRewards(Question& question, const FetchPendingRewardsRequest&) {
    return {DescribePendingRewards(question)};
}

// Returns the ids of the gifts that were claimed: only those that belong to the player, and each only once.
std::vector<int64_t> Claim(Question& question, const std::vector<int64_t>& ids, const char* command) {
    std::vector<int64_t> claimed;
    for (int64_t id : ids)
        if (!question.database.Ask(command, {id, question.userId}).empty())
            claimed.push_back(id);
    return claimed;
}

ClaimPendingRewardsResponse ClaimPendingRewards(Question& question, const ClaimPendingRewardsRequest& request) {
    return {Claim(question, request.pendingRewardsIds, "DELETE FROM pendingRewards WHERE id = ? AND userId = ? RETURNING id")};
}

FetchFreeLivesResponse FetchFreeLives(Question& question, const FetchFreeLivesRequest&) {
    FetchFreeLivesResponse response;
    for (auto& row : question.database.Ask("SELECT id, fromUserId FROM freeLives WHERE userId = ? ORDER BY id", {question.userId}))
        response.freeLives.push_back({row["id"].AsInteger(), DescribeUser(question, row["fromUserId"].AsInteger())});
    return response;
}

SuccessResponse ClaimFreeLives(Question& question, const ClaimFreeLivesRequest& request) {
    Claim(question, request.freeLivesIds, "DELETE FROM freeLives WHERE id = ? AND userId = ? RETURNING id");
    return {};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS pendingRewards(id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER, reward TEXT);"
    "CREATE TABLE IF NOT EXISTS freeLives(id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER, fromUserId INTEGER);",
    {MayRunTwice<&FetchPendingRewards>(), CountsOnce<&ClaimPendingRewards>(), MayRunTwice<&FetchFreeLives>(),
     CountsOnce<&ClaimFreeLives>()});
}  // namespace

std::vector<PendingReward> DescribePendingRewards(Question& question) {
    std::vector<PendingReward> rewards;
    for (auto& row : question.database.Ask("SELECT id, reward FROM pendingRewards WHERE userId = ? ORDER BY id", {question.userId}))
        rewards.push_back({row["id"].AsInteger(), FromJson<Reward>(row["reward"].AsText())});
    return rewards;
}
