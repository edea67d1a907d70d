/*
 * Keeps the team that the tooltip was opened for, so that a click can replace the tooltip with the
 * full popup of that team.
 */
#include "View/Guilds/GuildInfoTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Guilds/GuildInfoPopup.h"

COMPONENT(GuildInfoTooltip, TooltipPopup, Click)

Ref<GuildInfoTooltip> GuildInfoTooltip::Show(std::shared_ptr<GuildInfo> guildInfo, const SceneObject& source,
                                             TooltipPosition tooltipPosition) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/Guilds/GuildInfoTooltip")->Object().Get<GuildInfoTooltip>();
    // Shared ownership keeps the team alive until Click() needs it.
    tooltip->_guild = std::move(guildInfo);
    tooltip->ShowInternal(source, tooltipPosition);
    return tooltip;
}

void GuildInfoTooltip::Click() {
    Close();
    GuildInfoPopup::Show(_guild);
}
