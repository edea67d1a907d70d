#include "View/Popup/StartLevelPopup/StartLevelBoostersController.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Model/Progression/ProgressionModel.h"

#include <algorithm>

COMPONENT(StartLevelBoostersController, Component, activeBoosters, holder, boostersGroup)

// If the player gets anything in every level for a limited time, slides out a pocket with these rewards.
void StartLevelBoostersController::OnStarted() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &StartLevelBoostersController::CheckIfActive);
    CheckIfActive();  // hides this object if there are no such rewards
    if (!Object().IsActive())
        return;

    for (auto& booster : activeBoosters)
        booster->Object().SetLocalScale(0);
    holder->SetLocalPosition({0, 150, 0});
    StartRoutine(SlideOut());
}

// Returns whether the player gets any of these rewards in the next level. Bonus levels allow none.
bool StartLevelBoostersController::HasActiveBooster() const {
    bool isBonusLevel = ProgressionModel::Instance().NexLevel().UserDifficulty == LevelDifficulty::Bonus;
    if (isBonusLevel)
        return false;
    return std::any_of(activeBoosters.begin(), activeBoosters.end(), [](auto& booster) { return booster->IsActive(); });
}

// Runs each second. Removes rewards whose time is over, and hides the pocket after the last one.
void StartLevelBoostersController::CheckIfActive() {
    if (!HasActiveBooster()) {
        KilnTimerSingleton::Instance().SecondsTick.Unsubscribe(*this);
        Object().SetActive(false);
        return;
    }

    bool areAllActive = true;
    for (auto& booster : activeBoosters) {
        booster->UpdateTime();
        if (!booster->Object().IsActiveSelf())
            areAllActive = false;
    }

    float sidePadding = areAllActive ? 15 : 30;  // all of them just fit in
    boostersGroup->padding = {.left = sidePadding, .right = sidePadding};
}

Routine StartLevelBoostersController::SlideOut() {
    co_await Tween::LocalMove(holder, {}, 0.2f);
    for (auto& booster : std::vector(activeBoosters)) {
        if (!booster->IsActive())
            continue;
        TweenExtensions::DOFullScale(booster->Object(), Vector3::All(1.05f), 0.2f, 0.1f);
        co_await Seconds(0.1);
    }
}
