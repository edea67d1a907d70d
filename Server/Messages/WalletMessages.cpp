#include "Server/Messages/Users.h"

namespace {
Json FetchPendingRewards(Question& question) {
    auto response = Json::Object();
    response.Set("pendingRewards", DescribePendingRewards(question));
    return response;
}

// Only what is really the player's, and only once; what was claimed is said in the answer.
Json Claim(Question& question, const char* ids, const char* command) {
    auto claimed = Json::Array();
    if (auto* list = question.request.Find(ids))
        for (auto& id : list->Items())
            if (!question.database.Ask(command, {id.AsInteger(), question.userId}).empty())
                claimed.Add(id.AsInteger());
    return claimed;
}

Json ClaimPendingRewards(Question& question) {
    auto response = Json::Object();
    response.Set("claimedIds", Claim(question, "pendingRewardsIds", "DELETE FROM pendingRewards WHERE id = ? AND userId = ? RETURNING id"));
    return response;
}

Json FetchFreeLives(Question& question) {
    auto lives = Json::Array();
    for (auto& row : question.database.Ask("SELECT id, fromUserId FROM freeLives WHERE userId = ? ORDER BY id", {question.userId})) {
        auto life = Json::Object();
        life.Set("id", row["id"]);
        life.Set("fromUser", DescribeUser(question.database, row["fromUserId"].AsInteger()));
        lives.Add(std::move(life));
    }
    auto response = Json::Object();
    response.Set("freeLives", std::move(lives));
    return response;
}

Json ClaimFreeLives(Question& question) {
    Claim(question, "freeLivesIds", "DELETE FROM freeLives WHERE id = ? AND userId = ? RETURNING id");
    return Success();
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS pendingRewards(id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER, reward TEXT);"
    "CREATE TABLE IF NOT EXISTS freeLives(id INTEGER PRIMARY KEY AUTOINCREMENT, userId INTEGER, fromUserId INTEGER);",
    {{"/user/fetch_pending_rewards", &FetchPendingRewards, true},
     {"/user/claim_pending_rewards", &ClaimPendingRewards},
     {"/wallet/fetch_free_lives", &FetchFreeLives, true},
     {"/wallet/claim_free_lives", &ClaimFreeLives}});
}  // namespace

Json DescribePendingRewards(Question& question) {
    auto rewards = Json::Array();
    for (auto& row : question.database.Ask("SELECT id, reward FROM pendingRewards WHERE userId = ? ORDER BY id", {question.userId})) {
        auto reward = Json::Object();
        reward.Set("id", row["id"]);
        reward.Set("reward", Json::Parse(row["reward"].AsText()));
        rewards.Add(std::move(reward));
    }
    return rewards;
}
