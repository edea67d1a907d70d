#pragma once

#include "Model/BaseModel.h"
#include "Records/Guilds/GuildInfo.h"
#include "Utility/Event.h"

// Gets guilds from the server for the player to look at: recommended ones, and any guild with all its members.
class GuildRecommendedModel : public BaseModel<GuildRecommendedModel> {
public:
    static constexpr int64_t CacheMillis = 900'000;

    using Guilds = std::vector<std::shared_ptr<GuildInfo>>;

    Event<> OnFullGuildInfoFetched{"guild fetched"};

    Answer<Guilds> GetRecommendedGuilds();
    // Members are sorted by points, the best first. Null if the guild doesn't exist or the server doesn't answer.
    Answer<std::shared_ptr<GuildInfo>> GetGuildFullInfo(int64_t guildId);
    // Also updates the capacity of `guildInfo`.
    Answer<std::shared_ptr<GuildInfo>> GetGuildFullInfo(std::shared_ptr<GuildInfo> guildInfo);

private:
    int64_t _lastFetchedTimestamp = 0;
    Guilds _lastFetchedGuilds;
};
