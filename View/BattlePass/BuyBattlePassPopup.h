#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"
#include "View/User/UserProfileComponent.h"

struct StoreTransaction;

// Shows what the Season Pass brings, and sells it. In a level, the player also gets extraCardAmount extra cards; elsewhere it is 0.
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
