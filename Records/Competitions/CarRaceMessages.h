#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>
#include <tuple>

struct CarRaceLeaderboardUser : LeaderboardUser {
    int64_t joinTimestamp = 0;
    int64_t finishTimestamp = 0;  // 0 if the player hasn't finished yet
    RECORD_OF_BASE(CarRaceLeaderboardUser, LeaderboardUser, joinTimestamp, finishTimestamp)

    // Returns whether u1 is ranked above u2. With equal points, the player who finished earlier is first.
    static bool SortByScore(const CarRaceLeaderboardUser& u1, const CarRaceLeaderboardUser& u2) {
        auto rank = [](auto& user) {
            int64_t arrived = user.finishTimestamp > 0 ? user.finishTimestamp : INT64_MAX;
            return std::tuple(-user.points, arrived, user.joinTimestamp, user.userMsg.id);
        };
        return rank(u1) < rank(u2);
    }
};

// The prize for the places from the previous prize's toPosition + 1 up to toPosition. The best place is 1.
struct CarRaceReward {
    int32_t toPosition = 0;
    std::vector<Reward> rewards;
    int32_t rewardIndex = 0;
    RECORD(CarRaceReward, toPosition, rewards, rewardIndex)
};

// A race that the player has joined, or can join. Its id is only above 0 if the player has joined.
struct CarRace {
    int64_t id = 0, eventId = 0;
    int64_t eventEndTimestamp = 0, leaderboardEndTimestamp = 0;
    bool finished = false;
    int32_t unlockLevel = 0, previewLevel = 16;
    int32_t targetLevel = 0;  // number of won levels needed to finish
    std::vector<CarRaceLeaderboardUser> users;
    std::vector<CarRaceReward> rewards;  // sorted by place, the best place first
    bool isEligibleToJoin = false;
    RECORD(CarRace, id, eventId, eventEndTimestamp, leaderboardEndTimestamp, finished, unlockLevel, previewLevel, targetLevel, users,
           rewards, isEligibleToJoin)
};

struct CarRaceResponse {
    std::optional<CarRace> carRace;
    RECORD(CarRaceResponse, carRace)
};

struct JoinCarRaceRequest : BaseServerRequest<JoinCarRaceRequest, CarRaceResponse> {
    static constexpr std::string_view Url = "/live_events/car_race/join";
    int32_t currentLevel = 0, initialPoints = 0;
    bool timeMarginReq = false, onlyExistedLeaderboards = false;
    RECORD(JoinCarRaceRequest, currentLevel, initialPoints, timeMarginReq, onlyExistedLeaderboards)
};

struct FetchCarRaceRequest : BaseServerRequest<FetchCarRaceRequest, CarRaceResponse> {
    static constexpr std::string_view Url = "/live_events/car_race/fetch";
    int64_t leaderboardId = 0;
    int32_t totalClientPoints = 0;
    RECORD(FetchCarRaceRequest, leaderboardId, totalClientPoints)
};

struct UpdateCarRacePointsRequest : BaseServerRequest<UpdateCarRacePointsRequest, CarRaceResponse> {
    static constexpr std::string_view Url = "/live_events/car_race/update_points";
    int64_t leaderboardId = 0;
    int32_t newPoints = 0, clientTotalPoints = 0;
    RECORD(UpdateCarRacePointsRequest, leaderboardId, newPoints, clientTotalPoints)
};

struct FinishCarRaceResponse {
    bool success = true;
    std::optional<CarRace> carRace;  // the next race
    RECORD(FinishCarRaceResponse, success, carRace)
};

struct FinishCarRaceRequest : BaseServerRequest<FinishCarRaceRequest, FinishCarRaceResponse> {
    static constexpr std::string_view Url = "/live_events/car_race/finish";
    int64_t leaderboardId = 0;
    RECORD(FinishCarRaceRequest, leaderboardId)
};
