#include "View/Guilds/GuildMemberInfoTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Popup/AlertPopup.h"

COMPONENT(GuildMemberInfoTooltip, TooltipPopup, promoteButton, OnPromoteClicked, OnKickMemberClicked)

using Member = std::shared_ptr<GuildMemberInfo>;

static std::string About(const GuildMemberInfo& member, std::string_view term) {
    return StringExtensions::SwapPlaceholders(Words::Translate(term), {member.userMsg.username});
}

Ref<GuildMemberInfoTooltip> GuildMemberInfoTooltip::Show(Member guildMemberInfo, const SceneObject& source,
                                                         TooltipPosition tooltipPosition) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/Guilds/GuildMemberInfoTooltip")->Object().Get<GuildMemberInfoTooltip>();
    bool isCoLeader = guildMemberInfo->IsCoLeader();
    auto& button = *tooltip->promoteButton;
    button.backgroundImage->SetSprite(isCoLeader ? "btn_default_yellow" : "btn_default_normal");
    button.Title->SetTerm(isCoLeader ? "Guilds/guild_member_demote_co_leader" : "Guilds/guild_member_make_co_leader");
    tooltip->_guildMemberInfo = std::move(guildMemberInfo);
    tooltip->ShowInternal(source, tooltipPosition);
    return tooltip;
}

void GuildMemberInfoTooltip::OnPromoteClicked() {
    auto& guilds = GuildsModel::Instance();
    bool isPromotion = !_guildMemberInfo->IsCoLeader();
    auto text =
        About(*_guildMemberInfo, isPromotion ? "Guilds/guild_member_promote_description" : "Guilds/guild_member_demote_description");
    AlertPopup::Show(promoteButton->Title->ShownText(), text, {guilds, [isPromotion, member = _guildMemberInfo](bool isYes) {
                                                                   if (isYes)
                                                                       GuildsModel::Instance().PromoteUser(isPromotion, member);
                                                               }});
    Close();
}

void GuildMemberInfoTooltip::OnKickMemberClicked() {
    AlertPopup::Show(Words::Translate("Guilds/guild_member_kick_out_player"),
                     About(*_guildMemberInfo, "Guilds/guild_member_kick_member_description"),
                     {GuildsModel::Instance(), [member = _guildMemberInfo](bool isYes) {
                          if (isYes)
                              AskAgain(member);
                      }});
    Close();
}

void GuildMemberInfoTooltip::AskAgain(Member member) {
    AlertPopup::Show(Words::Translate("Guilds/guild_member_kick_warning_title"),
                     About(*member, "Guilds/guild_member_kick_warning_description"),
                     {GuildsModel::Instance(),
                      [member](bool isYes) {
                          if (isYes)
                              GuildsModel::Instance().KickUser(*member);
                      }},
                     Words::Translate("Guilds/guild_kick_confirm_action_btn"));
}
