#include "View/Popup/StartLevelPopup/BuyPowerUpPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Wallet/WalletModel.h"
#include "Settings/Economy/PowerUpSettings.h"
#include "Utility/Log.h"
#include "View/Common/CanvasUtil.h"
#include "View/Common/ShopUtil.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/Level/LevelCoinController.h"
#include "View/Level/LevelViewController.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"
#include "View/Shop/ShopPopup.h"

COMPONENT(BuyPowerUpPopup, Popup, titleLabel, priceLabel, packAmount, lblPowerUpDesc, levelPopupSkinController, iconImage, OnBuyClick,
          GoBack)

Ref<BuyPowerUpPopup> BuyPowerUpPopup::Show(RewardType powerUp, Ref<LevelViewController> levelViewController,
                                           const std::vector<RewardType>& selectedPowerUps) {
    auto popup = FromTemplate<BuyPowerUpPopup>("UI/Popup/BuyPowerUpPopup");
    popup->_powerUp = powerUp;
    popup->_levelViewController = levelViewController;
    popup->_selectedPowerUps = selectedPowerUps;
    popup->Initialize();
    return popup;
}

// Shows a pack of power-ups with its price and an explanation.
void BuyPowerUpPopup::Initialize() {
    auto& item = *WalletModel::Instance().GetPowerUp(_powerUp);
    auto& settings = *item.Settings();
    titleLabel->SetText(item.LocalizedName());
    priceLabel->SetText(ShopUtil::GetCoinAmountLabel(settings.Price));
    packAmount->SetText(Compose("x", settings.PackAmount));
    packAmount->Object().SetActive(settings.PackAmount > 1);

    int number = static_cast<int>(_powerUp);  // sprites and texts have this number in their names
    iconImage->SetSprite(Compose("deck_card_", number));
    lblPowerUpDesc->SetTerm(Compose("PowerUp/buy_power_up_description_", number));

    levelPopupSkinController->UpdateForNextLevel();
    ShowCoinsAbovePopup();
}

// Brings the coin counter of the level or the home screen in front of the popup.
void BuyPowerUpPopup::ShowCoinsAbovePopup() {
    Ref<LevelCoinController> levelCoins;
    if (_levelViewController)
        levelCoins = _levelViewController->FindPart<LevelCoinController>();

    Ref<SceneObject> coinCounter;
    if (levelCoins)
        coinCounter = levelCoins->Object();
    else if (auto home = MainScreenController::Instance)
        coinCounter = home->homeScreen->header->coinEffectController->Object();

    if (coinCounter)
        _coinCanvas = CanvasUtil::AddCanvas(*coinCounter, PopupManager::AbovePopups);
}

// Keeps the coin counter in front of this popup only. The shop, which can open above this popup, has its own counter and its close button
// at that place.
void BuyPowerUpPopup::OnUpdate() {
    if (_coinCanvas)
        _coinCanvas->overrideSorting = PopupManager::Instance().TopPopup() == this;
}

// Buys the power-up and selects it for the next level. If the player has too few coins, opens the shop.
void BuyPowerUpPopup::OnBuyClick() {
    auto& item = *WalletModel::Instance().GetPowerUp(_powerUp);
    if (WalletModel::Instance().Coins() < item.Settings()->Price) {
        ShopPopup::Show(item.GetPaymentReason());
        return;
    }

    WalletModel::Instance().BuyPowerUp(item);
    _selectedPowerUps.push_back(_powerUp);
    GoBack();
}

// Opens StartLevelPopup again. OnClose() can't do that, because OnClose() also runs when a level begins.
void BuyPowerUpPopup::GoBack() {
    auto level = _levelViewController;
    auto selectedPowerUps = std::move(_selectedPowerUps);
    Close();
    StartLevelPopup::Show(level, selectedPowerUps);
}

void BuyPowerUpPopup::OnClose() {
    if (_coinCanvas)
        _coinCanvas->Remove();
}
