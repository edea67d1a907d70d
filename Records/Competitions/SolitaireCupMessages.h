#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>

enum class CupType : int32_t {
    LevelWin = 1,         // every won level counts the same
    ScoreMultiplier = 2,  // wins in a row count more and more
};

struct CupLeaderboardUser : LeaderboardUser {
    int32_t scoreMultiplier = 1, scoreTrend = 0;
    RECORD_OF_BASE(CupLeaderboardUser, LeaderboardUser, scoreMultiplier, scoreTrend)
};

// What a place wins, down to the last one that it is for (from 1).
struct SolitaireCupReward {
    int32_t toPosition = 0, rewardIndex = 0;  // the index, from 1, picks the chest's picture
    std::vector<Reward> rewards;
    RECORD(SolitaireCupReward, toPosition, rewardIndex, rewards)
};

// A cup in which the player takes part (id above 0), or could.
struct SolitaireCup {
    int64_t id = 0, endTimestamp = 0;
    int32_t unlockLevel = 0, previewLevel = 6;
    int32_t currentPosition = 0;  // from 0, as the server counts
    std::vector<CupLeaderboardUser> users;
    std::vector<SolitaireCupReward> rewards;  // the best first
    std::optional<Reward> lifeReward = Reward{.RewardType = RewardType::LivesUnlimited, .Duration = 30};
    std::vector<int32_t> scoreMultipliers;
    CupType cupType{};
    RECORD(SolitaireCup, id, endTimestamp, unlockLevel, previewLevel, currentPosition, users, rewards, lifeReward, scoreMultipliers,
           cupType)
};

struct SolitaireCupResponse {
    std::optional<SolitaireCup> solitaireCup;
    RECORD(SolitaireCupResponse, solitaireCup)
};

struct JoinLodestoneCupRequest : BaseServerRequest<JoinLodestoneCupRequest, SolitaireCupResponse> {
    static constexpr std::string_view Url = "/lodestone_cup/join";
    int32_t currentLevel = 0, initialPoints = 0;
    RECORD(JoinLodestoneCupRequest, currentLevel, initialPoints)
};

struct UpdateLodestoneCupPointsRequest : BaseServerRequest<UpdateLodestoneCupPointsRequest, SolitaireCupResponse> {
    static constexpr std::string_view Url = "/lodestone_cup/update_points";
    int64_t leaderboardId = 0;
    int32_t newPoints = 0, clientPoints = 0, scoreMultiplier = 0;
    RECORD(UpdateLodestoneCupPointsRequest, leaderboardId, newPoints, clientPoints, scoreMultiplier)
};

struct FetchLodestoneCupResponse {
    std::optional<SolitaireCup> royalCup;  // called otherwise than in all other answers
    RECORD(FetchLodestoneCupResponse, royalCup)
};

struct FetchLodestoneCupRequest : BaseServerRequest<FetchLodestoneCupRequest, FetchLodestoneCupResponse> {
    static constexpr std::string_view Url = "/lodestone_cup/fetch";
    int64_t leaderboardId = 0;
    int32_t totalClientPoints = 0;
    RECORD(FetchLodestoneCupRequest, leaderboardId, totalClientPoints)
};

struct FinishLodestoneCupResponse {
    bool success = true;
    std::optional<SolitaireCup> newCup;
    RECORD(FinishLodestoneCupResponse, success, newCup)
};

struct FinishLodestoneCupRequest : BaseServerRequest<FinishLodestoneCupRequest, FinishLodestoneCupResponse> {
    static constexpr std::string_view Url = "/lodestone_cup/finish";
    int64_t leaderboardId = 0;
    RECORD(FinishLodestoneCupRequest, leaderboardId)
};
