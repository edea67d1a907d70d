#pragma once

#include "Records/Guilds/GuildMessage.h"
#include "Server/Messages.h"

// Who is in which guild, and what members can do there. Population says it of invented players; what was done since is stored
// and goes before that. Nobody's rights are looked at here: whoever answers a player has done it.
class Guilds {
public:
    static constexpr int32_t MostMembers = 50;

    explicit Guilds(Question& question) : _question(question) {}

    int64_t GuildOf(int64_t userId) const;                   // 0: none
    bool IsStored(int64_t userId) const;                     // what became of them is no longer up to Population
    std::shared_ptr<GuildInfo> Find(int64_t guildId) const;  // with all members, the longest-serving first; null: there is none
    std::vector<GuildInfo> Rank() const;                     // the best first, without their members
    void ShowGuildOf(User& user) const;                      // name, emblem, who may join
    std::string LanguageOf(int64_t guildId) const;           // "en"
    void SetLanguage(int64_t guildId, std::string_view language);  // of one that a player founded

    // Whoever joins leaves all others, and waits for no answer any more.
    int64_t Found(const GuildInfo& guild, int64_t leaderId);
    void Join(int64_t guildId, int64_t userId);
    void Leave(int64_t userId);  // somebody else leads then; the last one closes the guild
    void Remove(int64_t userId);
    void SetMemberType(int64_t userId, int32_t memberType);

    std::vector<int64_t> FindAsked(int64_t userId) const;  // private guilds that haven't answered yet
    GuildMessage AskToJoin(int64_t guildId, int64_t userId);
    bool AnswerRequest(int64_t guildId, int64_t requestId, int64_t leaderId, bool accepted);  // false: nobody waits for it now
    void TellAnswers();  // to whoever listens
    void ForgetAnswers(int64_t userId);

    GuildMessage AskForHelp(int64_t guildId, int64_t userId, bool forShards);  // in place of what was asked before
    // A life or a shard. The request shows the helper then, unless enough have helped before.
    GuildMessage Help(int64_t guildId, GuildMessage request, int64_t helperId);
    void Give(int64_t guildId, int64_t userId);  // what the others get for a Season Pass

private:
    GuildMemberInfo Describe(int64_t guildId, int64_t userId, int32_t memberType) const;
    void EndRequests(int64_t userId);
    void CountHelp(const char* what, int64_t userId);

    Question& _question;
};
