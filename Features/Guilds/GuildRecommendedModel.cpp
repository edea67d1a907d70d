#include "Features/Guilds/GuildRecommendedModel.h"

#include "Communication/RestService.h"
#include "Model/ModelOrder.h"
#include "Records/Guilds/GuildRequests.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Log.h"
#include "Utility/Time/GameTime.h"

#include <algorithm>

// Returns the guilds that the server recommends to this player. Asks the server at most every 15 minutes.
Answer<GuildRecommendedModel::Guilds> GuildRecommendedModel::GetRecommendedGuilds() {
    int64_t age = GameTime::UtcNowTimestamp() - _lastFetchedTimestamp;  // below 0 if the clock was ahead at the last request
    if (!_lastFetchedGuilds.empty() && age >= 0 && age < CacheMillis)
        co_return _lastFetchedGuilds;

    auto response = co_await GetRecommendedGuildsRequest{}.Send();
    Guilds guilds;
    if (response)
        for (auto& guild : response->guilds)
            guilds.push_back(std::make_shared<GuildInfo>(std::move(guild)));

    if (!guilds.empty()) {
        _lastFetchedGuilds = guilds;
        _lastFetchedTimestamp = GameTime::UtcNowTimestamp();
    }
    co_return guilds;
}

// Asks the server for a guild with all its members.
Answer<std::shared_ptr<GuildInfo>> GuildRecommendedModel::GetGuildFullInfo(int64_t guildId) {
    auto response = co_await GetGuildFullInfoRequest{.guildId = guildId}.Send();
    AnalyticsTracker::LogEvent("FetchGuildInfo", {{"id", Compose(guildId)}});
    if (!response || !response->guildInfo)
        co_return nullptr;

    auto& members = response->guildInfo->members;
    for (auto& member : members)
        member.myGuildId = guildId;
    std::stable_sort(members.begin(), members.end(), [](auto& a, auto& b) { return a.points > b.points; });
    co_return std::move(response->guildInfo);
}

Answer<std::shared_ptr<GuildInfo>> GuildRecommendedModel::GetGuildFullInfo(std::shared_ptr<GuildInfo> guildInfo) {
    auto full = co_await GetGuildFullInfo(guildInfo->id);
    if (full) {
        guildInfo->capacity = full->capacity;
        OnFullGuildInfoFetched.Raise();
    }
    co_return full;
}

MODEL(GuildRecommendedModel)
