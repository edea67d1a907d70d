#pragma once

#include "Records/PlayersText.h"

#include <memory>

struct GuildInfo;

// A player as the server knows it: the player on this device, a member of a guild, or a row of a ranking.
struct User {
    int64_t id = 0;
    PlayersText<40> username;
    std::string data;  // the server's copy of the saved document; only set in the response to a login
    std::shared_ptr<GuildInfo> myGuild;
    int64_t battlePassEndTimestamp = 0;
    std::string facebookId, googleUserId, appleUserId;
    int64_t imgId = 0;
    int32_t frameId = 0, badgeId = 0;

    static inline const User* Own = nullptr;  // the player on this device; null before the login

    // GuildInfo contains Users and User contains a GuildInfo, so this table is created in the .cpp, where both types are complete.
    static const RecordTable& Record();
    RecordTable DescribeRecord() const;

    bool IsMe() const;
    static constexpr int32_t BattlePassFrame = 1389;  // only for players with the Season Pass
    bool HasBattlePass() const;
    const User& GetProperUserInfo() const;  // returns Own for the player on this device, because copies may be outdated
    const GuildInfo* GetProperGuild() const { return GetProperUserInfo().myGuild.get(); }
    void UpdateAsMe();
    bool IsUsingFacebookProfileImage() const { return IsFacebookProfileImage(imgId); }
    static bool IsFacebookProfileImage(int64_t imageId) { return imageId > 100000; }
    bool IsFrameLocked(int32_t newFrameId) const;
};

struct LeaderboardUser {
    User userMsg;
    int32_t points = 0, solitaireLeaguePoints = 0, MyForcedPosition = -1;
    RECORD(LeaderboardUser, userMsg, points, solitaireLeaguePoints, MyForcedPosition)

    // Returns whether u1 is ranked above u2.
    static bool SortCupLeaderboardUserByPoints(const LeaderboardUser& u1, const LeaderboardUser& u2) {
        return u1.points != u2.points ? u1.points > u2.points : u1.userMsg.id < u2.userMsg.id;
    }
};

struct UserStatMsg {
    int32_t wins = 0, firstWins = 0, longestStreak = 0, savedCards = 0, helpsMade = 0, helpsReceived = 0, maxGardenLeaguePoints = 0,
            totalGardenLeaguePoints = 0, gardenLeagueWon = 0, albumsCompleted = 0, setsCompleted = 0, tokensDonated = 0;
    RECORD(UserStatMsg, wins, firstWins, longestStreak, savedCards, helpsMade, helpsReceived, maxGardenLeaguePoints,
           totalGardenLeaguePoints, gardenLeagueWon, albumsCompleted, setsCompleted, tokensDonated)
    bool HasGardenLeagueStats() const { return maxGardenLeaguePoints > 0 || totalGardenLeaguePoints > 0 || gardenLeagueWon > 0; }
};
