#pragma once

#include "Records/User/User.h"

// Guilds are called teams in the texts of the game.

struct GuildType {
    static constexpr int32_t Public = 1;
    static constexpr int32_t Private = 2;  // the leaders decide who can join
};
inline constexpr int32_t GuildTypes[] = {GuildType::Public, GuildType::Private};

struct GuildMemberType {
    static constexpr int32_t Leader = 1, CoLeader = 2, Member = 3;
};

struct GuildActivityType {
    static constexpr int32_t Low = 1, Medium = 2, High = 3;
};

struct GuildMemberInfo {
    int32_t memberType = 0;  // a GuildMemberType
    User userMsg;
    int32_t donations = 0, points = 0;
    int64_t myGuildId = 0;
    RECORD(GuildMemberInfo, memberType, userMsg, donations, points, myGuildId)

    bool IsLeader() const { return memberType == GuildMemberType::Leader; }
    bool IsCoLeader() const { return memberType == GuildMemberType::CoLeader; }
};

struct GuildInfo {
    int64_t id = 0;
    PlayersText<24> name;
    PlayersText<140> description;
    int32_t guildType = 0, requiredLevel = 0;
    std::string logo;  // name of the emblem's sprite
    int64_t trophies = 0;
    int32_t capacity = 0;  // current number of members
    int32_t maxCapacity = 0, activity = GuildActivityType::High;
    std::vector<GuildMemberInfo> members;
    RECORD(GuildInfo, id, name, description, guildType, requiredLevel, logo, trophies, capacity, maxCapacity, activity, members)

    bool IsPrivate() const { return guildType == GuildType::Private; }
};
