#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>

// Messages contain the numbers: never change one.
ENUM(CupType, int32_t,
     LevelWin = 1,         // each won level brings the same number of points
     ScoreMultiplier = 2)  // each further win in a row brings more points

struct CupLeaderboardUser : LeaderboardUser {
    int32_t scoreMultiplier = 1, scoreTrend = 0;
    RECORD_OF_BASE(CupLeaderboardUser, LeaderboardUser, scoreMultiplier, scoreTrend)
};

// The prize for the places from the previous prize's toPosition + 1 up to toPosition. The best place is 1.
struct SolitaireCupReward {
    int32_t toPosition = 0, rewardIndex = 0;  // rewardIndex selects the sprite of the chest; counted from 1
    std::vector<Reward> rewards;
    RECORD(SolitaireCupReward, toPosition, rewardIndex, rewards)
};

// A competition for points that the player has joined, or can join. Its id is only above 0 if the player has joined.
struct SolitaireCup {
    int64_t id = 0, endTimestamp = 0;
    int32_t unlockLevel = 0, previewLevel = 6;
    int32_t currentPosition = 0;  // the server counts places from 0
    std::vector<CupLeaderboardUser> users;
    std::vector<SolitaireCupReward> rewards;  // sorted by place, the best place first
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
    std::optional<SolitaireCup> royalCup;  // the cup, which is called solitaireCup in all other responses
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
