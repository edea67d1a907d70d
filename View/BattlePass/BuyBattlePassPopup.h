#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"
#include "View/User/UserProfileComponent.h"

struct StoreTransaction;

// Shows what the Season Pass brings, and sells it. With extraCardAmount, which levels use, the player also gets that many extra cards.
class BuyBattlePassPopup : public Popup {
public:
    Ref<Label> lifeParams, buyExtraAmount, buyExtraCardsAmount, timeLabel, totalLivesLabel, priceLabel, username;
    Ref<ButtonAl> buyButton;
    Ref<SceneObject> buyExtraCardHolder;
    Ref<UserProfileComponent> userProfile;

    static Ref<BuyBattlePassPopup> Show(int extraCardAmount);

private:
    bool HasContent() const override;
    void OnStart() override;
    void ShowTime();
    void OnBuyClicked();
    void OnFailedTransaction(const StoreTransaction& transaction);

    std::string _productId;
    int _extraCardAmount = 0;
};
