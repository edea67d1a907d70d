#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Tweens/Tween.h"

// A toaster with a card in it. It stands on a card, a third as large as when it pops.
class CardDealerToasterView final : public Component {
public:
    static constexpr float PoppingScale = 3, Interval = 0.4f;  // seconds from card to card

    Ref<AtlasImage> backCard;
    Ref<SceneObject> spawnPosition;  // where the cards that it pops start

    // So often. The card that is seen in it goes with the last one.
    Tween Pop(size_t cards);
};
