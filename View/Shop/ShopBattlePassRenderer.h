#pragma once

#include "Engine/Text/Label.h"
#include "View/Shop/ShopProductRenderer.h"
#include "View/User/UserProfileComponent.h"

class LevelViewController;

// The Season Pass, in the shop and among the offers when the deck is empty. In a level it comes with extra cards.
class ShopBattlePassRenderer : public ShopProductRenderer {
public:
    Ref<UserProfileComponent> userProfile;
    Ref<Label> priceLabel, extraCardsLabel;
    Ref<SceneObject> extraCards;

    void Initialize(Ref<LevelViewController> levelViewController);  // none outside a level

private:
    void OnClick();

    int _extraCardAmount = 0;
};
