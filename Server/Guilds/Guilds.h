#pragma once

#include "Records/Guilds/GuildMessage.h"
#include "Server/Messages.h"

// The guilds, their members, and what members can do. Population defines the guilds of the invented players. Later changes
// are stored in the database, and override Population. These functions don't check permissions: the code that answers a
// player's request must do it first.
class Guilds {
public:
    static constexpr int32_t MaxMembers = 50;
    static int32_t CountMembers(const GuildInfo& guild) { return guild.capacity; }  // also works if guild.members wasn't filled
    static bool IsFull(const GuildInfo& guild) { return CountMembers(guild) >= MaxMembers; }

    explicit Guilds(RequestContext& context) : _context(context) {}

    int64_t GuildOf(int64_t userId) const;                   // 0 if the player is in no guild
    bool IsStored(int64_t userId) const;                     // true if the database overrides Population for this player
    std::shared_ptr<GuildInfo> Find(int64_t guildId) const;  // with all members, the longest-serving first; null if unknown
    std::vector<GuildInfo> Rank() const;                     // the best guild first, without members
    void SetGuildOf(User& user) const;                       // sets user.myGuild, without its members
    std::string LanguageOf(int64_t guildId) const;           // such as "en"
    void SetLanguage(int64_t guildId, std::string_view language);  // only for guilds founded by players

    // A player who founds or joins a guild leaves the old one. All open requests of this player to join other guilds end.
    int64_t CreateGuild(const GuildInfo& guild, int64_t leaderId);
    void Join(int64_t guildId, int64_t userId);
    void Leave(int64_t userId);  // a leader is replaced by the next member; the last member closes the guild
    void Remove(int64_t userId);
    void SetMemberType(int64_t userId, int32_t memberType);

    std::vector<int64_t> FindRequestedGuilds(int64_t userId) const;  // ids of private guilds that haven't answered yet
    GuildMessage AskToJoin(int64_t guildId, int64_t userId);
    // Returns false if the request isn't open any more.
    bool AnswerRequest(int64_t guildId, int64_t requestId, int64_t leaderId, bool accepted);
    void SendJoinAnswers();  // sends answers to requests to join, to all players who are connected
    void DeleteJoinAnswers(int64_t userId);

    GuildMessage AskForHelp(int64_t guildId, int64_t userId, bool forShards);  // replaces the member's earlier request of this kind
    // Gives a life or a shard, and adds the helper to the request. Does nothing if the request is filled or if this member has already
    // helped. Returns the request.
    GuildMessage Help(int64_t guildId, GuildMessage request, int64_t helperId);
    void AddSeasonPassGift(int64_t guildId, int64_t userId);  // from this player to all other members

private:
    GuildMemberInfo Describe(int64_t guildId, int64_t userId, int32_t memberType) const;
    int64_t CountLevelsWonInWeek(int64_t userId) const;
    void StoreWithoutGuild(int64_t inventedId);
    void EndRequests(int64_t userId);
    void CountHelp(const char* column, int64_t userId);

    RequestContext& _context;
};
