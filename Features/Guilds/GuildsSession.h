#pragma once

#include "Communication/DWebSocket.h"

struct GuildMessage;

// A web socket that gets the new messages of a guild's chat.
class GuildsSession : public DWebSocket {
public:
    GuildsSession();

    Event<GuildMessage&> OnGuildMessage{"guild message"};

    void Initialize(int64_t guildId);  // subscribe to all events afterwards
};
