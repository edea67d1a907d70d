#include "View/Guilds/GuildMemberEntry.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Utility/Log.h"
#include "View/Guilds/GuildMemberInfoTooltip.h"
#include "View/User/ProfileInfoTooltip.h"

COMPONENT(GuildMemberEntry, LeaderboardEntryRenderer, memberTypeLabel, helpsCountLabel, OnUserProfileClicked)

// Returns true if the member is in the player's own team.
static bool IsMate(const GuildMemberInfo& member) {
    auto& guild = GuildsModel::Instance().MyGuild();
    return guild && guild->id == member.myGuildId;
}

// Shows a member of a team. How often the member has helped is only known in the player's own team.
void GuildMemberEntry::OnDataChanged() {
    auto& member = **DataAs<std::shared_ptr<GuildMemberInfo>>();
    ShowPlayer({.userMsg = member.userMsg, .points = member.points});
    memberTypeLabel->SetTerm(Compose("Guilds/guild_member_type_", member.memberType));
    memberTypeLabel->Object().SetActive(member.IsLeader() || member.IsCoLeader());
    helpsCountLabel->SetText(IsMate(member) ? std::to_string(member.donations) : "-");
}

// The leader of a team can promote or remove its other members. In all other cases, shows the member's profile.
void GuildMemberEntry::OnClick() {
    auto& member = *DataAs<std::shared_ptr<GuildMemberInfo>>();
    auto* me = GuildsModel::Instance().MyMemberInfo();
    bool canManageMember = me && me->IsLeader() && IsMate(*member) && !member->userMsg.IsMe();
    if (canManageMember)
        GuildMemberInfoTooltip::Show(member, usernameViewController->Object(), TooltipPosition::Bottom);
    else
        OnUserProfileClicked();
}

void GuildMemberEntry::OnUserProfileClicked() {
    auto& member = **DataAs<std::shared_ptr<GuildMemberInfo>>();
    ProfileInfoTooltip::Show(member.userMsg, userProfileComponent->Object(), TooltipPosition::Bottom);
}
