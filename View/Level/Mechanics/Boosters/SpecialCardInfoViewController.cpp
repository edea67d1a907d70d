#include "View/Level/Mechanics/Boosters/SpecialCardInfoViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"
#include "Model/Wallet/WalletModel.h"
#include "Utility/Words.h"
#include "View/Level/LevelViewController.h"

COMPONENT(SpecialCardInfoViewController, TableInfoController)

// Dims the level and explains the booster, until the player has tapped a card for it.
void SpecialCardInfoViewController::Show(RewardType type) {
    auto& booster = Booster::Get(type);
    if (_levelViewController->IsSettled() || !booster.IsPlayable(_levelViewController->SolitaireEngine()))
        return;

    _activeBooster = type;
    TableInfoController::Show(WalletModel::Instance().Booster(type)->LocalizedName(), Words::Translate(booster.DescriptionTerm));
    _levelViewController->UpdateViews();
}

void SpecialCardInfoViewController::OnHidden() {
    _activeBooster = RewardType::None;
    _levelViewController->UpdateViews();
}

// Ends the choice of a card, whether the booster has worked or not. The logic of its move has already run, so the next tap plays a card as
// usual.
void SpecialCardInfoViewController::OnBeforeStartViewAction(BaseUserAction& action) {
    if (dynamic_cast<BoosterAction*>(&action))
        Hide();
}
