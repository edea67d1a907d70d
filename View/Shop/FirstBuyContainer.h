#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

// The rosette that promises more with the first purchase. Its two texts take turns, and its coin turns over. It goes
// with that purchase.
class FirstBuyContainer : public Component {
public:
    Ref<Label> firstBuyLabel, coinsLabel;
    Ref<AtlasImage> coinImage;
    float flipPeriod = 0.75f;

    void Initialize(int32_t amount, int index);  // those further down the list begin later

private:
    Routine TakeTurns(float delay);
    Routine Change(Ref<Label> from, Ref<Label> to);
    Routine Flip();
};
