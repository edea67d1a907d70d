#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Text/Label.h"
#include "Records/Rewards/Reward.h"
#include "View/Tooltips/TooltipPopup.h"

// A tooltip that shows rewards, for example the contents of a chest or the prize for a place.
class RewardContainerTooltip : public TooltipPopup {
public:
    Ref<AtlasImage> background;
    Ref<Label> titleMessage;
    Ref<CustomGridLayoutGroup> gridLayout;

    static Ref<RewardContainerTooltip> ShowDefaultTooltip(const Rewards& rewards, const SceneObject& target, TooltipPosition position,
                                                          std::string_view title = {});  // translated; empty: no title

private:
    void Fit(int rewardCount, bool hasTitle);
};
