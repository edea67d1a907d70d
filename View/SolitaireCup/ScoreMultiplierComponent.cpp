#include "View/SolitaireCup/ScoreMultiplierComponent.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Utility/Log.h"

#include <algorithm>

COMPONENT(SingleScoreMultiplierComponent, Component, imgCurrent, redBg, lblScoreMultiplier)
COMPONENT(ScoreMultiplierComponent, QuitLevelPopupMessageHolder, multipliersComponents, OnClick)

static const Colour ink = Colour::Of("#2B2142"), cream = Colour::Of("#FFF3DC");

void SingleScoreMultiplierComponent::SetData(int32_t myScoreMultiplier, int32_t currentScoreMultiplier) {
    for (auto& graphic : {Ref<Trackable>(*imgCurrent), Ref<Trackable>(*redBg), Ref<Trackable>(*lblScoreMultiplier)})
        Tween::KillAll(*graphic);
    imgCurrent->SetAlpha(myScoreMultiplier == currentScoreMultiplier ? 1 : 0);
    redBg->SetAlpha(0);
    lblScoreMultiplier->colour = ink;
    lblScoreMultiplier->SetText(Compose("x", myScoreMultiplier));
}

void SingleScoreMultiplierComponent::FadeOutSelected() { TweenExtensions::DOSafeFade(imgCurrent, 0, 0.4f).Ease(Ease::Linear); }

void SingleScoreMultiplierComponent::FadeInNegative() {
    TweenExtensions::DOSafeFade(redBg, 1, 0.4f).Delay(0.4f).Ease(Ease::Linear).OnStart({*this, [this] {
                                                                                            lblScoreMultiplier->colour = cream;
                                                                                        }});
}

void ScoreMultiplierComponent::SetData(const std::vector<int32_t>& multipliers, int32_t currentMultiplier) {
    for (size_t i = 0; i < multipliersComponents.size(); ++i) {
        bool isStep = i < multipliers.size();
        multipliersComponents[i]->Object().SetActive(isStep);
        if (isStep)
            multipliersComponents[i]->SetData(multipliers[i], currentMultiplier);
    }
}

bool ScoreMultiplierComponent::ShouldShow(LevelViewController&, QuitReason) const {
    auto& cup = SolitaireCupModel::Instance();
    return cup.IsJoined() && !cup.IsFinished() && cup.IsScoreMultiplierCup() && cup.CurrentScoreMultiplier > cup.StartingMultiplier();
}

void ScoreMultiplierComponent::Show(LevelViewController&) { ShowLoss(); }

void ScoreMultiplierComponent::ShowLoss() {
    auto& cup = SolitaireCupModel::Instance();
    auto multipliers = cup.ScoreMultipliers();
    SetData(multipliers, cup.CurrentScoreMultiplier);
    auto reached = std::find(multipliers.begin(), multipliers.end(), cup.CurrentScoreMultiplier) - multipliers.begin();
    if (static_cast<size_t>(reached) < std::min(multipliers.size(), multipliersComponents.size()))
        multipliersComponents[reached]->FadeOutSelected();
    multipliersComponents.front()->FadeInNegative();
}
