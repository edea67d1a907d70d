#include "View/Level/Mechanics/Hint/NextCardHintController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/GeneralSettings.h"
#include "View/Level/LevelViewController.h"

COMPONENT(NextCardHintController, HintController)

HintController::Patience NextCardHintController::GetPatience() const {
    auto& settings = GeneralSettings::Instance();
    return {settings.nextCardHintEnabledTillUserLevel, settings.nextCardHintDelayInSeconds};
}

Card* NextCardHintController::FindCard() {
    auto& stock = _levelViewController->SolitaireEngine().StockController;
    return stock.IsStockEmpty() || FindBestCard() ? nullptr : stock.GetStockCards().back();
}
