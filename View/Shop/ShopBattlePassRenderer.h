#pragma once

#include "Engine/Text/Label.h"
#include "View/Shop/ShopProductRenderer.h"
#include "View/User/UserProfileComponent.h"

class LevelViewController;

// Sells the Season Pass, in the shop and in a level when there are no more cards to draw. In a level, the player also gets extra cards.
class ShopBattlePassRenderer : public ShopProductRenderer {
public:
    Ref<UserProfileComponent> userProfile;
    Ref<Label> priceLabel, extraCardsLabel;
    Ref<SceneObject> extraCards;

    void Initialize(Ref<LevelViewController> levelViewController);  // empty outside a level

private:
    void OnClick();

    int _extraCardAmount = 0;
};
