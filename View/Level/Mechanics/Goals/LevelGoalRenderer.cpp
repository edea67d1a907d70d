#include "View/Level/Mechanics/Goals/LevelGoalRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalKind.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(LevelGoalRenderer, Component, icon, amountHolder, lblAmount, checkHolder, imgCheck, completeVfx)
COMPONENT(LevelBonusGoalRenderer, LevelGoalRenderer, coinImage, itemDisplayer)

// Fits the goal into its cell, whose width depends on the number of goals.
void LevelGoalRenderer::Initialize(const LevelGoalKind& goal, float cellWidth) {
    constexpr float WidthInTemplate = 70;
    _newScale = cellWidth / WidthInTemplate;
    icon->SetSprite(goal.SpriteName);
    amountHolder->SetLocalScale(_newScale);
    imgCheck->SetLocalScale(_newScale);

    // The icon fills the cell above the amount.
    float amountHeight = amountHolder->Size().y * _newScale;
    icon->Object().SetSizeDelta({0, -amountHeight});
    icon->Object().SetAnchoredPosition({0, amountHeight / 2});
}

// Shows how many things are left to clear, or a check mark if there are none.
void LevelGoalRenderer::UpdateAmount(int amount) {
    lblAmount->SetText(std::to_string(amount));
    amountHolder->SetActive(amount > 0);
    checkHolder->SetActive(amount == 0);

    bool isReached = _prevAmount > 0 && amount == 0;
    _prevAmount = amount;
    if (isReached)
        Celebrate();
}

// Draws the check mark in front of the other goals, because it covers them while it is still large.
void LevelGoalRenderer::Celebrate() {
    checkHolder->SetParent(Object().Parent());
    Tween::KillAll(*imgCheck);
    imgCheck->SetLocalScale(3);
    Tween::Scale(imgCheck, _newScale, 0.4f);
    completeVfx->Play("Reached");
    AudioManager::Instance().PlaySfx("Level/level_goal");
}
