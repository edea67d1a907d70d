#include "Features/Guilds/GuildsSession.h"

#include "Communication/DnsResolver.h"
#include "Records/Guilds/GuildMessage.h"
#include "Utility/Log.h"

GuildsSession::GuildsSession() {
    // This callback throws if the message can't be read. The exception is reported, and the next message is processed as usual.
    OnMessageHandler.Subscribe(*this, [this](const std::string& text) {
        auto message = FromJson<GuildMessage>(text);
        OnGuildMessage.Raise(message);
    });
}

void GuildsSession::Initialize(int64_t guildId) {
    OnGuildMessage.UnsubscribeAll();
    DWebSocket::Initialize(DnsResolver::GetSocketAddress(Compose("/guilds/chat/", guildId)));
}
