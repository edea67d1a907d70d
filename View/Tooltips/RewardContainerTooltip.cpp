#include "View/Tooltips/RewardContainerTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Rewards/RewardRenderer.h"

COMPONENT(RewardContainerTooltip, TooltipPopup, background, titleMessage, gridLayout)

Ref<RewardContainerTooltip> RewardContainerTooltip::ShowDefaultTooltip(const Rewards& rewards, const SceneObject& target,
                                                                       TooltipPosition position, std::string_view title) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/RewardContainerTooltip")->Object().Get<RewardContainerTooltip>();
    tooltip->titleMessage->SetText(title);
    tooltip->titleMessage->Object().SetActive(!title.empty());
    int shown = static_cast<int>(RewardRenderer::MakeAll(rewards, tooltip->gridLayout->Object()).size());
    tooltip->Fit(shown, !title.empty());
    tooltip->ShowInternal(target, position);
    return tooltip;
}

// Uses a different background sprite for each size, because a stretched one would look wrong.
void RewardContainerTooltip::Fit(int shown, bool hasTitle) {
    int rows = shown > 5 ? 2 : 1;
    int inRow = (shown + rows - 1) / rows;
    background->SetSprite(rows == 2 ? "tooltip_rewards_high" : hasTitle ? "tooltip_rewards" : "tooltip_message_wide");
    background->SetNativeSize();

    constexpr float Room = 570, TitleHeight = 74;  // Room leaves a margin, because the amount of the last reward is wider than its cell
    gridLayout->constraintCount = rows;
    gridLayout->padding.top = hasTitle ? TitleHeight : 0;
    gridLayout->spacing.x = inRow > 3 ? 12 : 26;
    float width = std::min(136.0f, (Room + gridLayout->spacing.x) / static_cast<float>(std::max(1, inRow)) - gridLayout->spacing.x);
    gridLayout->cellSize = {width, width};
}
