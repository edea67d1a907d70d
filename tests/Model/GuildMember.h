#pragma once

#include "Communication/DnsResolver.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Player.h"
#include "Utility/Log.h"

constexpr int64_t Me = 1, Anna = 2, Ben = 3;

inline GuildMemberInfo Member(int64_t id, int32_t type = GuildMemberType::Member) {
    GuildMemberInfo member{.memberType = type};
    member.userMsg.id = id;
    return member;
}

// A player in a team, without a server. Receive() passes on chat messages as the connection to the server does.
class Guild : public Player {
protected:
    Guild() {
        DnsResolver::MainServerAddress = "http://127.0.0.1:1";
        login.user.id = Me;
        login.guildInfo = std::make_shared<GuildInfo>(GuildInfo{.id = 7, .name = "Owls"});
        login.guildInfo->members = {Member(Anna, GuildMemberType::Leader), Member(Ben), Member(Me)};
        LogIn();
    }
    ~Guild() {
        login.guildInfo.reset();
        LogIn();
        DnsResolver::MainServerAddress.clear();
    }

    void Receive(int64_t id, int64_t sender, int64_t minute, std::string_view payload) {
        auto message = FromJson<GuildMessage>(payload);
        message.id = id;
        message.createdTimestamp = Noon + minute * Minute;
        message.userMsg.id = sender;
        message.userMsg.username = Compose("<b>", sender, "</b>");
        guilds.OnMessage(message);
    }
    std::string Chat() const {
        std::string ids;
        for (auto& message : guilds.Messages())
            ids += std::to_string(message->id) + " ";
        return ids;
    }

    GuildsModel& guilds = GuildsModel::Instance();
};
