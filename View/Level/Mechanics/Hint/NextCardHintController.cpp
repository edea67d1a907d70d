#include "View/Level/Mechanics/Hint/NextCardHintController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Settings/GeneralSettings.h"
#include "View/Level/LevelViewController.h"

COMPONENT(NextCardHintController, HintController)

HintController::Patience NextCardHintController::GetPatience() const {
    auto& settings = GeneralSettings::Instance();
    return {settings.nextCardHintEnabledTillUserLevel, settings.nextCardHintDelayInSeconds};
}

bool NextCardHintController::IsExplained() const {
    return TutorialModel::Instance().IsTutorialInProgress(TutorialStep::StockActionIntroduction);
}

Card* NextCardHintController::FindCard() {
    auto& engine = _levelViewController->SolitaireEngine();
    auto& stock = engine.StockController;
    return stock.IsStockEmpty() || FindBestCard(engine) ? nullptr : stock.GetStockCards().back();
}
