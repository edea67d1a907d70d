#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

enum class CardColor : int32_t;

// "+12" on a card of the Favorite Color. Flies in levels and at home.
class MultiplierCollectingAnimation : public Component {
public:
    Ref<AtlasImage> backgroundImage;
    Ref<Label> amountLabel;

    void SetImage(CardColor colour);
    void SetData(int32_t points);
};
