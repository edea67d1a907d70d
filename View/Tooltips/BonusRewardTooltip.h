#pragma once

#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

// Says how much everything counts in the next level.
class BonusRewardTooltip : public TooltipPopup {
public:
    Ref<Label> lblMultiplier;

    static Ref<BonusRewardTooltip> Show(const SceneObject& target, TooltipPosition position);
};
