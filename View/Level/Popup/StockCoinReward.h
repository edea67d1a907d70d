#pragma once

#include "Engine/Text/Label.h"

// The coins that a card left in the stock pays when the level is won. The amount rises from the card and fades out.
class StockCoinReward : public Component {
public:
    Ref<Label> amountLabel;

    void SetAmount(int amount) { amountLabel->SetText(std::to_string(amount)); }
    Routine StartAnimation();  // destroys the object at the end

    static constexpr float Height = 70;  // how far it rises
    static constexpr float Rise = 0.5f, Rest = 0.3f, Fade = 0.5f;  // in seconds; the amount starts to fade after Rest, while it still rises
};
