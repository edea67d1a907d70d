#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>

// The prize for the places from the previous prize's toPosition + 1 up to toPosition. The best place is 1.
struct SolitaireLeagueReward {
    int32_t toPosition = 0, rewardIndex = 0;
    std::optional<Reward> reward;
    RECORD(SolitaireLeagueReward, toPosition, rewardIndex, reward)
};

// A league that the player has joined, or can join. Its id is only above 0 if the player has joined.
struct SolitaireLeague {
    int64_t id = 0, endTimestamp = 0;
    int32_t unlockLevel = 0;
    std::vector<LeaderboardUser> users;
    std::vector<SolitaireLeagueReward> rewards;  // sorted by place, the best place first
    int32_t currentPosition = 0;                 // the server counts places from 0
    RECORD(SolitaireLeague, id, endTimestamp, unlockLevel, users, rewards, currentPosition)
};

struct SolitaireLeagueResponse {
    std::optional<SolitaireLeague> solitaireLeague;
    RECORD(SolitaireLeagueResponse, solitaireLeague)
};

struct JoinSolitaireLeagueRequest : BaseServerRequest<JoinSolitaireLeagueRequest, SolitaireLeagueResponse> {
    static constexpr std::string_view Url = "/solitaire_league/join";
    int32_t currentLevel = 0, initialPoints = 0;
    RECORD(JoinSolitaireLeagueRequest, currentLevel, initialPoints)
};

struct UpdateSolitaireLeaguePointsRequest : BaseServerRequest<UpdateSolitaireLeaguePointsRequest, SolitaireLeagueResponse> {
    static constexpr std::string_view Url = "/solitaire_league/update_points";
    int64_t leaderboardId = 0;
    int32_t newPoints = 0, clientTotalPoints = 0;
    RECORD(UpdateSolitaireLeaguePointsRequest, leaderboardId, newPoints, clientTotalPoints)
};

struct FetchSolitaireLeagueRequest : BaseServerRequest<FetchSolitaireLeagueRequest, SolitaireLeagueResponse> {
    static constexpr std::string_view Url = "/solitaire_league/fetch";
    int64_t leaderboardId = 0;
    int32_t totalClientPoints = 0;
    RECORD(FetchSolitaireLeagueRequest, leaderboardId, totalClientPoints)
};

struct FinishSolitaireLeagueResponse {
    bool success = true;
    std::optional<SolitaireLeague> solitaireLeague;  // the next league
    RECORD(FinishSolitaireLeagueResponse, success, solitaireLeague)
};

struct FinishSolitaireLeagueRequest : BaseServerRequest<FinishSolitaireLeagueRequest, FinishSolitaireLeagueResponse> {
    static constexpr std::string_view Url = "/solitaire_league/finish";
    int64_t leaderboardId = 0;
    RECORD(FinishSolitaireLeagueRequest, leaderboardId)
};
