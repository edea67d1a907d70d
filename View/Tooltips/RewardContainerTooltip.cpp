#include "View/Tooltips/RewardContainerTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Rewards/RewardRenderer.h"

COMPONENT(RewardContainerTooltip, TooltipPopup, background, titleMessage, gridLayout)

// Shows rewards in a tooltip, for example the contents of a chest.
Ref<RewardContainerTooltip> RewardContainerTooltip::ShowDefaultTooltip(const Rewards& rewards, const SceneObject& target,
                                                                       TooltipPosition position, std::string_view title) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/RewardContainerTooltip")->Object().Get<RewardContainerTooltip>();
    tooltip->titleMessage->SetText(title);
    tooltip->titleMessage->Object().SetActive(!title.empty());
    int rewardCount = static_cast<int>(RewardRenderer::MakeAll(rewards, tooltip->gridLayout->Object()).size());
    tooltip->Fit(rewardCount, !title.empty());
    tooltip->ShowInternal(target, position);
    return tooltip;
}

// Arranges the rewards in one row, or in two if there are more than five. Uses a different background sprite for each size, because a
// stretched one would look wrong.
void RewardContainerTooltip::Fit(int rewardCount, bool hasTitle) {
    int rows = rewardCount > 5 ? 2 : 1;
    int rewardsInRow = (rewardCount + rows - 1) / rows;

    const char* sprite = hasTitle ? "tooltip_rewards" : "tooltip_message_wide";
    if (rows == 2)
        sprite = "tooltip_rewards_high";
    background->SetSprite(sprite);
    background->SetNativeSize();

    constexpr float RowWidth = 570, TitleHeight = 74;  // RowWidth leaves a margin: the amount of the last reward is wider than its cell
    gridLayout->constraintCount = rows;
    gridLayout->padding.top = hasTitle ? TitleHeight : 0;
    gridLayout->spacing.x = rewardsInRow > 3 ? 12 : 26;
    float widthPerReward = (RowWidth + gridLayout->spacing.x) / static_cast<float>(std::max(1, rewardsInRow));
    float cellWidth = std::min(136.0f, widthPerReward - gridLayout->spacing.x);
    gridLayout->cellSize = {cellWidth, cellWidth};
}
