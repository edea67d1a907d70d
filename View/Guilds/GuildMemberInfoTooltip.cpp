#include "View/Guilds/GuildMemberInfoTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Popup/AlertPopup.h"

COMPONENT(GuildMemberInfoTooltip, TooltipPopup, promoteButton, OnPromoteClicked, OnKickMemberClicked)

using Member = std::shared_ptr<GuildMemberInfo>;

static std::string TranslateWithName(std::string_view term, const GuildMemberInfo& member) {
    return StringExtensions::SwapPlaceholders(Words::Translate(term), {member.userMsg.username});
}

// Shows the leader two buttons for a member of the team. One makes the member a co-leader, or a normal member again; the other removes the
// member.
Ref<GuildMemberInfoTooltip> GuildMemberInfoTooltip::Show(Member guildMemberInfo, const SceneObject& source,
                                                         TooltipPosition tooltipPosition) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/Guilds/GuildMemberInfoTooltip")->Object().Get<GuildMemberInfoTooltip>();
    auto& button = *tooltip->promoteButton;
    bool isCoLeader = guildMemberInfo->IsCoLeader();
    button.backgroundImage->SetSprite(isCoLeader ? "btn_default_yellow" : "btn_default_normal");
    button.Title->SetTerm(isCoLeader ? "Guilds/guild_member_demote_co_leader" : "Guilds/guild_member_make_co_leader");

    tooltip->_guildMemberInfo = std::move(guildMemberInfo);
    tooltip->ShowInternal(source, tooltipPosition);
    return tooltip;
}

// Asks the leader to confirm the member's new role.
void GuildMemberInfoTooltip::OnPromoteClicked() {
    bool isPromotion = !_guildMemberInfo->IsCoLeader();
    auto* term = isPromotion ? "Guilds/guild_member_promote_description" : "Guilds/guild_member_demote_description";
    auto onAnswer = [isPromotion, member = _guildMemberInfo](bool isConfirmed) {
        if (isConfirmed)
            GuildsModel::Instance().PromoteUser(isPromotion, member);
    };
    // The answer comes when this tooltip is closed, so the model owns the callback.
    AlertPopup::Show(promoteButton->Title->ShownText(), TranslateWithName(term, *_guildMemberInfo), {GuildsModel::Instance(), onAnswer});
    Close();
}

// Asks the leader whether the member should really leave the team. If so, AskToConfirmKick() asks once more.
void GuildMemberInfoTooltip::OnKickMemberClicked() {
    auto onAnswer = [member = _guildMemberInfo](bool isConfirmed) {
        if (isConfirmed)
            AskToConfirmKick(member);
    };
    // The answer comes when this tooltip is closed, so the model owns the callback.
    AlertPopup::Show(Words::Translate("Guilds/guild_member_kick_out_player"),
                     TranslateWithName("Guilds/guild_member_kick_member_description", *_guildMemberInfo),
                     {GuildsModel::Instance(), onAnswer});
    Close();
}

// The second question before a member is removed. Warns the leader that the member leaves the team right away.
void GuildMemberInfoTooltip::AskToConfirmKick(Member member) {
    auto onAnswer = [member](bool isConfirmed) {
        if (isConfirmed)
            GuildsModel::Instance().KickUser(*member);
    };
    AlertPopup::Show(Words::Translate("Guilds/guild_member_kick_warning_title"),
                     TranslateWithName("Guilds/guild_member_kick_warning_description", *member), {GuildsModel::Instance(), onAnswer},
                     Words::Translate("Guilds/guild_kick_confirm_action_btn"));
}
