#pragma once

#include "Records/Guilds/GuildMessage.h"
#include "Server/Messages.h"

// What was said and asked in a guild. All of it is kept for a week, and told at once to members who have the chat open.
class GuildChat {
public:
    GuildChat(Question& question, int64_t guildId) : _question(question), _guildId(guildId) {}

    // A mate's words bear the line of the file that they come from, so that they don't say it again soon.
    GuildMessage Add(int64_t userId, GuildMessage message, std::string_view line = {});
    void Update(const GuildMessage& message);
    void Delete(int64_t messageId);
    void Tell(const GuildMessage& message);  // without keeping it

    std::optional<GuildMessage> Find(int64_t messageId);
    int64_t FindLastRequestOfPlayer();  // that is still open; 0: there is none
    // As a member hears it who knows all before that time: with every request since, for it may have been filled meanwhile.
    std::vector<GuildMessage> FindSince(int64_t time, int64_t memberId);

    static std::string PathOf(int64_t guildId);
    static std::string PathForAnswers(int64_t userId);  // to somebody who asked to join
    static bool MayListen(Question& question, int64_t userId, std::string_view path);
    static void CloseToStrangers(Question& question);  // whoever is no member any more

private:
    GuildMessage Read(const Json& row);

    Question& _question;
    int64_t _guildId;
};
