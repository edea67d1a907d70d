#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "View/Level/Popup/LevelPopupSkinController.h"
#include "View/Popup/Popup.h"

class LevelViewController;

// Sells a pack of power-ups of one kind. StartLevelPopup closes first. Afterwards it opens again with the power-ups that were selected, and
// the bought one.
class BuyPowerUpPopup : public Popup {
public:
    Ref<Label> titleLabel, priceLabel, packAmount, lblPowerUpDesc;
    Ref<LevelPopupSkinController> levelPopupSkinController;
    Ref<AtlasImage> iconImage;

    static Ref<BuyPowerUpPopup> Show(RewardType powerUp, Ref<LevelViewController> levelViewController,
                                     const std::vector<RewardType>& selectedPowerUps);

private:
    void Initialize();
    void ShowCoinsAbovePopup();
    void OnBuyClick();
    void GoBack();
    void OnUpdate() override;
    void OnClose() override;

    RewardType _powerUp = RewardType::None;
    Ref<LevelViewController> _levelViewController;
    std::vector<RewardType> _selectedPowerUps;
    Ref<Canvas> _coinCanvas;  // lifts the coin counter above the popup
};
