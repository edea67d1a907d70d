#pragma once

#include "Communication/DWebSocket.h"

struct GuildMessage;

// What happens in a guild's chat, as it happens.
class GuildsSession : public DWebSocket {
public:
    GuildsSession();

    Event<GuildMessage&> OnGuildMessage{"guild message"};

    void Initialize(int64_t guildId);  // subscribe to all events afterwards
};
