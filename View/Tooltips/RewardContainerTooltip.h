#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Text/Label.h"
#include "Records/Rewards/Reward.h"
#include "View/Tooltips/TooltipPopup.h"

// A bubble that shows what is in a chest, or what a place in a race wins.
class RewardContainerTooltip : public TooltipPopup {
public:
    Ref<AtlasImage> background;
    Ref<Label> titleMessage;
    Ref<CustomGridLayoutGroup> gridLayout;

    static Ref<RewardContainerTooltip> ShowDefaultTooltip(const Rewards& rewards, const SceneObject& target, TooltipPosition position,
                                                          std::string_view title = {});  // in the player's language; empty: none

private:
    void Fit(int shown, bool hasTitle);
};
