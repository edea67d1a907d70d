#pragma once

#include "Engine/Text/Label.h"

// What a card left in the deck pays when the level is won: the amount rises from the card and fades.
class StockCoinReward : public Component {
public:
    Ref<Label> amountLabel;

    void SetAmount(int amount) { amountLabel->SetText(std::to_string(amount)); }
    Routine StartAnimation();  // it goes with its end

    static constexpr float Rise = 0.5f, Rest = 0.3f, Fade = 0.5f;  // seconds; it fades after its rest, and still rises
};
