#include "Features/Guilds/GuildsSession.h"

#include "Communication/DnsResolver.h"
#include "Records/Guilds/GuildMessage.h"
#include "Utility/Log.h"

GuildsSession::GuildsSession() {
    // A frame that can't be read fails here, and the next one is heard.
    OnMessageHandler.Subscribe(*this, [this](const std::string& text) {
        auto message = FromJson<GuildMessage>(text);
        OnGuildMessage.Raise(message);
    });
}

void GuildsSession::Initialize(int64_t guildId) {
    OnGuildMessage.UnsubscribeAll();
    DWebSocket::Initialize(DnsResolver::GetSocketAddress(Compose("/guilds/chat/", guildId)));
}
