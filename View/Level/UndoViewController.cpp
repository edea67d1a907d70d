#include "View/Level/UndoViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/Wallet/CurrencyAnalyticsUtil.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/GeneralSettings.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/RapidTapFilter.h"
#include "View/Level/LevelViewController.h"

COMPONENT(UndoViewController, LevelPart, undoImage, amountHolder, priceHolder, amountLabel, priceAmount, OnClick)

void UndoViewController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    level.SolitaireEngine().UndoLogicController.Updated.Subscribe(*this, &UndoViewController::UpdateView);
    WalletModel::Instance().WalletUpdated.Subscribe(*this, &UndoViewController::UpdateView);
    _currentPrice = EconomySettings::Instance().UndoPrice;
}

bool UndoViewController::UndoEnabled() const {
    return GeneralSettings::Instance().enabledUndo && _levelViewController->SolitaireEngine().LevelConfig().LevelWallet.UndoEnabled;
}

// The undo button shows how many undos the player owns, or the price of one. If the next undo is free, it shows neither.
void UndoViewController::UpdateView() {
    auto& engine = _levelViewController->SolitaireEngine();
    Object().SetActive(engine.UndoLogicController.HasActions() && UndoEnabled());

    bool isUnlimited = engine.UndoLogicController.IsUnlimitedMode();
    int64_t owned = engine.Context.UndoAmount();
    amountHolder->SetActive(owned > 0 && !isUnlimited);
    amountLabel->SetText(std::to_string(owned));
    priceHolder->SetActive(owned <= 0 && !isUnlimited);
    priceAmount->SetText(ShopUtil::GetCoinAmountLabel(_currentPrice));
    undoImage->SetSprite(isUnlimited ? "undo_unlimited" : "repeat");
}

// Takes back the player's last move, if the player can pay for it.
void UndoViewController::OnClick() {
    auto& undos = _levelViewController->SolitaireEngine().UndoLogicController;
    if (_levelViewController->UndoLock.IsHeld() || _levelViewController->IsSettled() || !undos.HasActions())
        return;
    bool isPaid = Pay();
    if (!isPaid)
        return;

    auto* undo = undos.RemoveLastAction();  // an undo is a move, too
    _levelViewController->ExecuteUserAction(*undo);

    // The player knows the button now, so don't show its tutorial any more. saveInCompleted is only needed for tutorials that
    // IsTutorialFinished() checks with checkInFinished.
    TutorialModel::Instance().FinishTutorial(TutorialStep::UndoIntroduction, /*saveInCompleted=*/false);
}

// Pays for one undo: nothing if it is free, otherwise an undo that the player owns, otherwise coins. Opens the shop and returns false if
// the player has too few coins.
bool UndoViewController::Pay() {
    auto& engine = _levelViewController->SolitaireEngine();
    auto& wallet = WalletModel::Instance();
    auto log = [&](LevelPayment payment) { engine.Rule<LevelStatsController>().LogCurrency(RewardType::Undo, 1, payment); };
    if (engine.UndoLogicController.IsUnlimitedMode()) {
        log(LevelPayment::Unlimited);
        return true;
    }
    if (engine.Context.UndoAmount() > 0) {
        log(LevelPayment::Owned);
        wallet.AddUndo(-1);
        CurrencyAnalyticsUtil::TrackCurrencyChange(RewardType::Undo, -1, 0, RewardSource::InLevel);
        return true;
    }

    bool isAccepted = RapidTapFilter::Accepts(*priceHolder);
    if (!isAccepted)
        return false;
    if (wallet.Coins() < _currentPrice) {
        _levelViewController->OpenShop(PaymentReason::InLevelUndo);
        return false;
    }

    wallet.AddCoins(-_currentPrice, RewardSource::Undo, /*logEvent=*/true);
    log(LevelPayment::Coins);
    auto& economy = EconomySettings::Instance();
    _currentPrice = std::min(_currentPrice + economy.UndoIncrement, economy.MaxUndoPrice);
    return true;
}
