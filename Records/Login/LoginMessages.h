#pragma once

#include "Records/Bonus/SuperCopterSettings.h"
#include "Records/Collection/PuzzleCollectionMsg.h"
#include "Records/Daily/DailyCoinsStateMsg.h"
#include "Records/Guilds/GuildInfo.h"
#include "Records/Login/DynamicSettings.h"
#include "Records/Offers/OffersMsg.h"
#include "Records/Opinion/FeedbackSettingsMsg.h"
#include "Records/Wallet/PendingReward.h"

struct LoginDeviceInfo {
    std::string platform;
    std::optional<std::string> version, model, name, manufacturer, idiom, deviceType;
    std::string buildVersion, buildNumber;
    int32_t loginHour = 0, loginMinute = 0;
    RECORD(LoginDeviceInfo, platform, version, model, name, manufacturer, idiom, deviceType, buildVersion, buildNumber, loginHour,
           loginMinute)
};

struct LoginRequest {
    static constexpr std::string_view Url = "/login";

    int64_t userId = 0;  // 0 for a new player
    std::optional<std::string> username, data;
    bool packFullCup = false;
    LoginDeviceInfo loginInfo;
    bool supportPowerUps = true, supportBoosters = true, packUserData = false, packLiveEvents = false;
    int32_t userLevel = 0;
    RECORD(LoginRequest, userId, username, data, packFullCup, loginInfo, supportPowerUps, supportBoosters, packUserData, packLiveEvents,
           userLevel)
};

struct ServerClock {
    int64_t currentTime = 0;
    RECORD(ServerClock, currentTime)
};

struct LoginUserProperties {
    std::string country;
    RECORD(LoginUserProperties, country)
};

struct ExtraCardAbTest {
    std::vector<Reward> registrationRewards, areaRewards;
    RECORD(ExtraCardAbTest, registrationRewards, areaRewards)
};

// Everything that the server sends at a login. Each model reads its own part.
struct LoginResponse {
    User user;
    std::string status;
    bool debugEnabled = true;
    DynamicSettings dynSett;
    int64_t registrationTimestamp = 0, lastLoginTimestamp = 0;
    uint32_t levelsDatabaseVersion = 1;
    bool justRegistered = false;
    std::shared_ptr<GuildInfo> guildInfo;
    std::vector<int64_t> pendingGuildIds;
    std::optional<ServerClock> serverClock;
    std::vector<PendingReward> pendingRewards;
    std::optional<FeedbackSettingsMsg> feedbackSettings;
    std::optional<SuperCopterSettings> superCopterSettings;
    std::optional<LoginUserProperties> userProperties;
    std::optional<ExtraCardAbTest> extraRewards;
    DailyCoinsStateMsg dailyCoins;
    std::optional<PuzzleCollectionMsg> puzzleCollection;
    std::optional<OffersMsg> offersMsg;
    RECORD(LoginResponse, user, status, debugEnabled, dynSett, registrationTimestamp, lastLoginTimestamp, levelsDatabaseVersion,
           justRegistered, guildInfo, pendingGuildIds, serverClock, pendingRewards, feedbackSettings, superCopterSettings, userProperties,
           extraRewards, dailyCoins, puzzleCollection, offersMsg)
};
