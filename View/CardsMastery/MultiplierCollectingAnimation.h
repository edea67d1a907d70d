#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

enum class CardColor : int32_t;

// A flying card with a number of points for the event Favorite Color, such as "+12". Used in levels and on the home screen.
class MultiplierCollectingAnimation : public Component {
public:
    Ref<AtlasImage> backgroundImage;
    Ref<Label> amountLabel;

    void SetImage(CardColor colour);
    void SetData(int32_t points);
};
