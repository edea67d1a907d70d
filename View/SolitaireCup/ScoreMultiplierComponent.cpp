#include "View/SolitaireCup/ScoreMultiplierComponent.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Utility/Log.h"

#include <algorithm>

COMPONENT(SingleScoreMultiplierComponent, Component, imgCurrent, redBg, lblScoreMultiplier)
COMPONENT(ScoreMultiplierComponent, QuitLevelPopupMessageHolder, multipliersComponents, OnClick)

static const Colour darkText = Colour::Of("#2B2142"), lightText = Colour::Of("#FFF3DC");

// Shows a multiplier such as "x3", and marks it if it is the current one. Ends the animation of ShowLoss().
void SingleScoreMultiplierComponent::SetData(int32_t myScoreMultiplier, int32_t currentScoreMultiplier) {
    Tween::KillAll(*imgCurrent);
    Tween::KillAll(*redBg);
    Tween::KillAll(*lblScoreMultiplier);

    imgCurrent->SetAlpha(myScoreMultiplier == currentScoreMultiplier ? 1 : 0);
    redBg->SetAlpha(0);
    lblScoreMultiplier->colour = darkText;
    lblScoreMultiplier->SetText(Compose("x", myScoreMultiplier));
}

void SingleScoreMultiplierComponent::FadeOutSelected() { TweenExtensions::DOSafeFade(imgCurrent, 0, 0.4f).Ease(Ease::Linear); }

void SingleScoreMultiplierComponent::FadeInNegative() {
    auto useLightText = [this] { lblScoreMultiplier->colour = lightText; };
    TweenExtensions::DOSafeFade(redBg, 1, 0.4f).Delay(0.4f).Ease(Ease::Linear).OnStart({*this, useLightText});
}

void ScoreMultiplierComponent::SetData(const std::vector<int32_t>& multipliers, int32_t currentMultiplier) {
    for (size_t i = 0; i < multipliersComponents.size(); ++i) {
        bool isStep = i < multipliers.size();
        multipliersComponents[i]->Object().SetActive(isStep);
        if (isStep)
            multipliersComponents[i]->SetData(multipliers[i], currentMultiplier);
    }
}

// Returns true if the player would lose something by giving up the level: the wins in a row that multiply the points in the Button Jar, a
// competition.
bool ScoreMultiplierComponent::ShouldShow(LevelViewController&, QuitReason) const {
    auto& cup = SolitaireCupModel::Instance();
    bool isRunning = cup.IsJoined() && !cup.IsFinished() && cup.IsScoreMultiplierCup();
    return isRunning && cup.CurrentScoreMultiplier > cup.StartingMultiplier();
}

void ScoreMultiplierComponent::Show(LevelViewController&) { ShowLoss(); }

// Shows what happens if the player gives up the level: the mark disappears from the current multiplier, and the first one turns red.
void ScoreMultiplierComponent::ShowLoss() {
    auto& cup = SolitaireCupModel::Instance();
    auto multipliers = cup.ScoreMultipliers();
    SetData(multipliers, cup.CurrentScoreMultiplier);

    auto currentStep =
        static_cast<size_t>(std::find(multipliers.begin(), multipliers.end(), cup.CurrentScoreMultiplier) - multipliers.begin());
    bool isShown = currentStep < std::min(multipliers.size(), multipliersComponents.size());
    if (isShown)
        multipliersComponents[currentStep]->FadeOutSelected();
    multipliersComponents.front()->FadeInNegative();
}
