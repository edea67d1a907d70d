#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/User/User.h"
#include "Records/User/UserMessages.h"

// The rankings of the events LuckyGuess and BlackJack. All players of the game take part: there is no request to join, and there are no
// prizes.

struct CardGameLeaderboard {
    std::vector<LeaderboardUser> users;  // the best player first
    int32_t position = 0;                // the player's own place, counted from 1
    RECORD(CardGameLeaderboard, users, position)
};

struct UpdateLuckyGuessPointsRequest : BaseServerRequest<UpdateLuckyGuessPointsRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/live_events/lucky_guess/update_points";
    int64_t liveEventId = 0;
    int32_t newPoints = 0, clientTotalPoints = 0;
    RECORD(UpdateLuckyGuessPointsRequest, liveEventId, newPoints, clientTotalPoints)
};

struct FetchLuckyGuessLeaderboardsRequest : BaseServerRequest<FetchLuckyGuessLeaderboardsRequest, CardGameLeaderboard> {
    static constexpr std::string_view Url = "/live_events/lucky_guess/fetch";
    int64_t liveEventId = 0;
    RECORD(FetchLuckyGuessLeaderboardsRequest, liveEventId)
};

struct UpdateBlackJackPointsRequest : BaseServerRequest<UpdateBlackJackPointsRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/live_events/black_jack/update_points";
    int64_t liveEventId = 0;
    int32_t newPoints = 0, clientTotalPoints = 0;
    RECORD(UpdateBlackJackPointsRequest, liveEventId, newPoints, clientTotalPoints)
};

struct FetchBlackJackLeaderboardsRequest : BaseServerRequest<FetchBlackJackLeaderboardsRequest, CardGameLeaderboard> {
    static constexpr std::string_view Url = "/live_events/black_jack/fetch";
    int64_t liveEventId = 0;
    RECORD(FetchBlackJackLeaderboardsRequest, liveEventId)
};
