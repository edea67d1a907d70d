#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Guilds/GuildInfo.h"
#include "Utility/RecordTypes.h"

#include <optional>

// Whether the first stands above the second.
inline bool CompareLeaderboardEntry(const LeaderboardUser& a, const LeaderboardUser& b) {
    if (a.points != b.points)
        return a.points > b.points;
    if (a.solitaireLeaguePoints != b.solitaireLeaguePoints)
        return a.solitaireLeaguePoints > b.solitaireLeaguePoints;
    return a.userMsg.id < b.userMsg.id;
}

// The row of whoever plays here; null when the list doesn't have it.
inline LeaderboardUser* FindMe(std::vector<LeaderboardUser>& list) {
    for (auto& entry : list)
        if (entry.userMsg.IsMe())
            return &entry;
    return nullptr;
}

// What somebody has won against others.
struct HallOfFameLeaderboardUser : LeaderboardUser {
    int32_t cupWon = 0, perfumeWon = 0, gardenLeagueWon = 0, luckyGuessWon = 0, carRaceWon = 0, cookieRushWon = 0, blackJackWon = 0,
            walkingPathWon = 0;
    RECORD_OF_BASE(HallOfFameLeaderboardUser, LeaderboardUser, cupWon, perfumeWon, gardenLeagueWon, luckyGuessWon, carRaceWon,
                   cookieRushWon, blackJackWon, walkingPathWon)
};

struct LeaderboardData {
    std::vector<LeaderboardUser> globalLeaderboards, countryLeaderboards;  // the first ones
    std::vector<GuildInfo> globalTeamLeaderboards, countryTeamLeaderboards;
    std::vector<HallOfFameLeaderboardUser> hallOfFame;
    std::string countryCode, countryName;
    int32_t globalPosition = -1, localPosition = -1;  // the player's own places, from 1
    std::optional<LeaderboardUser> me;                // for whom stands in neither list
    RECORD(LeaderboardData, globalLeaderboards, countryLeaderboards, globalTeamLeaderboards, countryTeamLeaderboards, hallOfFame,
           countryCode, countryName, globalPosition, localPosition, me)
};

struct FetchLeaderboardResponse {
    std::optional<LeaderboardData> leaderboardData;
    RECORD(FetchLeaderboardResponse, leaderboardData)
};

struct FetchLeaderboardRequest : BaseServerRequest<FetchLeaderboardRequest, FetchLeaderboardResponse> {
    static constexpr std::string_view Url = "/leaderboards/fetch";
    bool packPositions = true;
    RECORD(FetchLeaderboardRequest, packPositions)
};

struct UpdateLeaderboardPointsResponse {
    bool success = false;
    RECORD(UpdateLeaderboardPointsResponse, success)
};

// A won level.
struct UpdateLeaderboardPointsRequest : BaseServerRequest<UpdateLeaderboardPointsRequest, UpdateLeaderboardPointsResponse> {
    static constexpr std::string_view Url = "/leaderboards/update_points";
    int32_t newPoints = 1, totalLevelsWon = 0;
    bool endGame = false, firstWin = false;
    int32_t currentStreak = 0, savedCards = 0, maxUserJourneyLevel = 0;
    RECORD(UpdateLeaderboardPointsRequest, newPoints, totalLevelsWon, endGame, firstWin, currentStreak, savedCards, maxUserJourneyLevel)
};
