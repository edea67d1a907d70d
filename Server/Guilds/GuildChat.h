#pragma once

#include "Records/Guilds/GuildMessage.h"
#include "Server/Messages.h"

// The chat of a guild, with its messages and requests. They are kept for a week, and sent at once to members who have the game open.
class GuildChat {
public:
    GuildChat(RequestContext& context, int64_t guildId) : _context(context), _guildId(guildId) {}

    // For invented players, `line` is the line of chats.json that the text comes from.
    GuildMessage Add(int64_t userId, GuildMessage message, std::string_view line = {});
    void Update(const GuildMessage& message);
    void Delete(int64_t messageId);
    void Broadcast(const GuildMessage& message);  // sends the message without storing it

    std::optional<GuildMessage> Find(int64_t messageId);
    int64_t FindLastRequestOfPlayer();  // returns the id of the newest open request of a real player, or 0
    // Returns the messages for a member who already has all messages from before `time`. Contains all requests that were made since
    // then, also filled ones, because the member may still see them as open.
    std::vector<GuildMessage> FindSince(int64_t time, int64_t memberId);

    static std::string PathOf(int64_t guildId);
    static std::string PathForAnswers(int64_t userId);  // for answers to a player's requests to join
    static bool MayListen(RequestContext& context, int64_t userId, std::string_view path);
    static void DisconnectNonMembers(RequestContext& context);  // closes the websockets of players who aren't members any more

private:
    GuildMessage Read(const Json& row);

    RequestContext& _context;
    int64_t _guildId;
};
