#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

enum class CardColor : int32_t;

// A card of the Favorite Color with a number of points, such as "+12". It flies in levels and on the home screen.
class MultiplierCollectingAnimation : public Component {
public:
    Ref<AtlasImage> backgroundImage;
    Ref<Label> amountLabel;

    void SetImage(CardColor colour);
    void SetData(int32_t points);
};
