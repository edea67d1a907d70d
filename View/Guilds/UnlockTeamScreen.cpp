#include "View/Guilds/UnlockTeamScreen.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/Guilds/GuildsModel.h"

COMPONENT(UnlockTeamScreen, Component, unlockParams, btnUnlockHolder, btnUnlock, loadingCircle, OnBtnClicked)

// Shows the button with which the player unlocks the teams, or which level the player has to reach before it appears.
void UnlockTeamScreen::OnStarted() {
    auto& guilds = GuildsModel::Instance();
    bool hasReachedLevel = guilds.IsUnlocked();
    btnUnlockHolder->SetActive(hasReachedLevel);
    if (hasReachedLevel)
        return;

    unlockParams->SetTerm("Guilds/locked");
    int requiredLevel = guilds.UnlockLevel() + 1;  // where the player is after winning the level UnlockLevel()
    unlockParams->SetParameter("level", std::to_string(requiredLevel));
}

void UnlockTeamScreen::OnBtnClicked() {
    btnUnlock->interactable = false;
    StartRoutine(UnlockFlow());
}

Routine UnlockTeamScreen::UnlockFlow() {
    co_await Tween::Scale(btnUnlockHolder, 0, 0.5f);
    loadingCircle->SetActive(true);
    GuildsModel::Instance().UnlockGuildFeature();  // this replaces the page
}
