#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Guilds/GuildInfo.h"
#include "Utility/RecordTypes.h"

#include <optional>

// Returns whether a is ranked above b.
inline bool CompareLeaderboardEntry(const LeaderboardUser& a, const LeaderboardUser& b) {
    if (a.points != b.points)
        return a.points > b.points;
    if (a.solitaireLeaguePoints != b.solitaireLeaguePoints)
        return a.solitaireLeaguePoints > b.solitaireLeaguePoints;
    return a.userMsg.id < b.userMsg.id;
}

// Returns the row of the player on this device, or null if the list doesn't contain it.
inline LeaderboardUser* FindMe(std::vector<LeaderboardUser>& list) {
    for (auto& entry : list)
        if (entry.userMsg.IsMe())
            return &entry;
    return nullptr;
}

// A player, and how many competitions of each kind this player has won.
struct HallOfFameLeaderboardUser : LeaderboardUser {
    int32_t cupWon = 0, perfumeWon = 0, gardenLeagueWon = 0, luckyGuessWon = 0, carRaceWon = 0, cookieRushWon = 0, blackJackWon = 0,
            walkingPathWon = 0;
    RECORD_OF_BASE(HallOfFameLeaderboardUser, LeaderboardUser, cupWon, perfumeWon, gardenLeagueWon, luckyGuessWon, carRaceWon,
                   cookieRushWon, blackJackWon, walkingPathWon)
};

struct LeaderboardData {
    std::vector<LeaderboardUser> globalLeaderboards, countryLeaderboards;  // the top of each ranking
    std::vector<GuildInfo> globalTeamLeaderboards, countryTeamLeaderboards;
    std::vector<HallOfFameLeaderboardUser> hallOfFame;
    std::string countryCode, countryName;
    int32_t globalPosition = -1, localPosition = -1;  // the player's own places, counted from 1
    std::optional<LeaderboardUser> me;                // the player's own row, in case neither list contains it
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

// Reports a won level.
struct UpdateLeaderboardPointsRequest : BaseServerRequest<UpdateLeaderboardPointsRequest, UpdateLeaderboardPointsResponse> {
    static constexpr std::string_view Url = "/leaderboards/update_points";
    int32_t newPoints = 1, totalLevelsWon = 0;
    bool endGame = false, firstWin = false;
    int32_t currentStreak = 0, savedCards = 0, maxUserJourneyLevel = 0;
    RECORD(UpdateLeaderboardPointsRequest, newPoints, totalLevelsWon, endGame, firstWin, currentStreak, savedCards, maxUserJourneyLevel)
};
