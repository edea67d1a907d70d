#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>

// The prize for the places from the previous prize's toPosition + 1 up to toPosition. The best place is 1.
struct CookieRushReward {
    int32_t toPosition = 0;
    std::vector<Reward> rewards;
    int32_t rewardIndex = 0;
    RECORD(CookieRushReward, toPosition, rewards, rewardIndex)
};

// A competition for cookies that the player has joined, or can join. Its id is only above 0 if the player has joined.
struct CookieRush {
    int64_t id = 0;
    int64_t eventEndTimestamp = 0;        // after this time players can't join
    int64_t leaderboardEndTimestamp = 0;  // end of the player's own competition
    bool finished = false;
    int32_t unlockLevel = 0, previewLevel = 16;
    std::vector<LeaderboardUser> users;
    std::vector<CookieRushReward> rewards;  // sorted by place, the best place first
    bool isEligibleToJoin = false;
    std::optional<Reward> lifeReward = Reward{.RewardType = RewardType::LivesUnlimited, .Duration = 60};  // given for joining
    int32_t competitionDurationInHours = 1;
    RECORD(CookieRush, id, eventEndTimestamp, leaderboardEndTimestamp, finished, unlockLevel, previewLevel, users, rewards,
           isEligibleToJoin, lifeReward, competitionDurationInHours)
};

struct CookieRushResponse {
    std::optional<CookieRush> cookieRush;
    RECORD(CookieRushResponse, cookieRush)
};

struct JoinCookieRushRequest : BaseServerRequest<JoinCookieRushRequest, CookieRushResponse> {
    static constexpr std::string_view Url = "/live_events/cookie_rush/join";
    int32_t currentLevel = 0, initialPoints = 0;
    bool timeMarginReq = true;
    RECORD(JoinCookieRushRequest, currentLevel, initialPoints, timeMarginReq)
};

struct FetchCookieRushRequest : BaseServerRequest<FetchCookieRushRequest, CookieRushResponse> {
    static constexpr std::string_view Url = "/live_events/cookie_rush/fetch";
    int64_t leaderboardId = 0;
    int32_t totalClientPoints = 0;
    RECORD(FetchCookieRushRequest, leaderboardId, totalClientPoints)
};

struct UpdateCookieRushPointsRequest : BaseServerRequest<UpdateCookieRushPointsRequest, CookieRushResponse> {
    static constexpr std::string_view Url = "/live_events/cookie_rush/update_points";
    int64_t leaderboardId = 0;
    int32_t newPoints = 0, clientTotalPoints = 0;
    RECORD(UpdateCookieRushPointsRequest, leaderboardId, newPoints, clientTotalPoints)
};

struct FinishCookieRushResponse {
    bool success = true;
    RECORD(FinishCookieRushResponse, success)
};

struct FinishCookieRushRequest : BaseServerRequest<FinishCookieRushRequest, FinishCookieRushResponse> {
    static constexpr std::string_view Url = "/live_events/cookie_rush/finish";
    int64_t leaderboardId = 0;
    RECORD(FinishCookieRushRequest, leaderboardId)
};
