#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

// A rosette that promises extra coins with the player's first purchase. Its two texts alternate, and its coin
// flips. Hidden after that purchase.
class FirstBuyContainer : public Component {
public:
    Ref<Label> firstBuyLabel, coinsLabel;
    Ref<AtlasImage> coinImage;
    float flipPeriod = 0.75f;

    void Initialize(int32_t amount, int index);  // index: rosettes further down the list begin later

private:
    Routine AlternateLabels(float delay);
    Routine ReplaceLabel(Ref<Label> oldLabel, Ref<Label> newLabel);
    Routine FlipCoin();
};
