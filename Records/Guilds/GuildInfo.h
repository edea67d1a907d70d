#pragma once

#include "Records/User/User.h"

struct GuildMemberInfo {
    int32_t memberType = 0;  // 1 leads, 2 helps to, 3 is a member
    User userMsg;
    int32_t donations = 0, points = 0;
    int64_t myGuildId = 0;
    RECORD(GuildMemberInfo, memberType, userMsg, donations, points, myGuildId)

    bool IsLeader() const { return memberType == 1; }
    bool IsCoLeader() const { return memberType == 2; }
};

struct GuildInfo {
    int64_t id = 0;
    std::string name, description;
    int32_t guildType = 0, requiredLevel = 0;
    std::string logo;
    int64_t trophies = 0;
    int32_t capacity = 0, maxCapacity = 0, activity = 3;
    std::vector<GuildMemberInfo> members;
    RECORD(GuildInfo, id, name, description, guildType, requiredLevel, logo, trophies, capacity, maxCapacity, activity, members)
};
