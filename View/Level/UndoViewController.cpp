#include "View/Level/UndoViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Settings/GeneralSettings.h"
#include "View/Level/LevelViewController.h"

COMPONENT(UndoViewController, Component, undoImage, amountHolder, priceHolder, amountLabel, priceAmount, OnClick)

void UndoViewController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    level.SolitaireEngine().UndoLogicController.Updated.Subscribe(*this, &UndoViewController::OnActionsUpdated);
    Object().SetActive(false);
}

bool UndoViewController::UndoEnabled() const {
    return GeneralSettings::Instance().enabledUndo && _levelViewController->SolitaireEngine().LevelConfig().LevelWallet.UndoEnabled;
}

void UndoViewController::OnActionsUpdated() {
    Object().SetActive(_levelViewController->SolitaireEngine().UndoLogicController.HasActions() && UndoEnabled());
    UpdateView();
}

void UndoViewController::UpdateView() {
    auto& engine = _levelViewController->SolitaireEngine();
    bool isUnlimited = engine.UndoLogicController.IsUnlimitedMode();
    int64_t owned = engine.Surroundings.UndoAmount();
    amountHolder->SetActive(owned > 0 && !isUnlimited);
    amountLabel->SetText(std::to_string(owned));
    priceHolder->SetActive(false);
    undoImage->SetSprite(isUnlimited ? "undo_unlimited" : "repeat");
}

void UndoViewController::OnClick() {
    auto& undos = _levelViewController->SolitaireEngine().UndoLogicController;
    if (Lock.IsHeld() || _levelViewController->IsSettled() || !undos.HasActions())
        return;
    _levelViewController->ExecuteUserAction(*undos.RemoveLastAction());
}
