#pragma once

#include "View/Tooltips/TooltipPopup.h"

#include <memory>

struct GuildInfo;

// A tooltip at the row of a team. A tap on the tooltip opens the team's GuildInfoPopup.
class GuildInfoTooltip : public TooltipPopup {
public:
    static Ref<GuildInfoTooltip> Show(std::shared_ptr<GuildInfo> guildInfo, const SceneObject& source, TooltipPosition tooltipPosition);

private:
    bool CloseOnInsideClick() const override { return false; }
    void Click();

    std::shared_ptr<GuildInfo> _guild;
};
