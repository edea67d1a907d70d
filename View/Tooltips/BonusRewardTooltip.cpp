#include "View/Tooltips/BonusRewardTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Progression/ProgressionModel.h"

COMPONENT(BonusRewardTooltip, TooltipPopup, lblMultiplier)

Ref<BonusRewardTooltip> BonusRewardTooltip::Show(const SceneObject& target, TooltipPosition position) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/BonusRewardTooltip")->Object().Get<BonusRewardTooltip>();
    auto banner = ProgressionModel::Instance().GetNextLevelBannerData();
    tooltip->lblMultiplier->SetParameter("multiplier", std::to_string(banner.Multiplier));
    tooltip->ShowInternal(target, position);
    return tooltip;
}
