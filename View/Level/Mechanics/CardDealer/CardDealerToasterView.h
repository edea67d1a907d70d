#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Tweens/Tween.h"

// A toaster with a card in it. While it deals, it is three times as large as on its card.
class CardDealerToasterView final : public Component {
public:
    static constexpr float PoppingScale = 3, Interval = 0.4f;  // Interval: seconds from card to card

    Ref<AtlasImage> backCard;
    Ref<SceneObject> spawnPosition;  // where the dealt cards start

    // Lets the toaster pop once for each card. With the last one, the card that is seen in the toaster disappears.
    Tween Pop(size_t cards);
};
