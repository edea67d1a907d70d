#pragma once

#include "Model/BaseModel.h"
#include "Records/Guilds/GuildInfo.h"
#include "Utility/Event.h"

// Guilds to look at: those that the server recommends, and any one with all its members.
class GuildRecommendedModel : public BaseModel<GuildRecommendedModel> {
public:
    static constexpr int64_t KeptFor = 900'000;

    using Guilds = std::vector<std::shared_ptr<GuildInfo>>;

    Event<> OnFullGuildInfoFetched{"guild fetched"};

    Answer<Guilds> GetRecommendedGuilds();
    // The best members first. Null when the server has none, or doesn't answer.
    Answer<std::shared_ptr<GuildInfo>> GetGuildFullInfo(int64_t guildId);
    Answer<std::shared_ptr<GuildInfo>> GetGuildFullInfo(std::shared_ptr<GuildInfo> guildInfo);  // which learns how many are in it

private:
    int64_t _lastFetchedTimestamp = 0;
    Guilds _lastFetchedGuilds;
};
