#include "View/Level/Mechanics/Hint/NextCardHintController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Settings/GeneralSettings.h"
#include "View/Level/LevelViewController.h"

COMPONENT(NextCardHintController, HintController)

HintController::HintLimits NextCardHintController::GetHintLimits() const {
    auto& settings = GeneralSettings::Instance();
    return {settings.nextCardHintEnabledTillUserLevel, settings.nextCardHintDelayInSeconds};
}

bool NextCardHintController::HasTutorialNow() const {
    return TutorialModel::Instance().IsTutorialInProgress(TutorialStep::StockActionIntroduction);
}

// Returns the top card of the stock if the player should draw it, because no card of the table fits.
Card* NextCardHintController::FindCard() {
    auto& engine = _levelViewController->SolitaireEngine();
    auto& stock = engine.StockController;
    if (stock.IsStockEmpty() || FindBestCard(engine))
        return nullptr;
    return stock.GetStockCards().back();
}
