#pragma once

#include "Engine/Text/Label.h"

// Shows the value of the gifts that the player would get at once for buying the Season Pass, in percent of its price. Chests count as 0.
class BattlePassDiscountController : public Component {
public:
    Ref<Label> lblDiscount;

private:
    void OnCreated() override;
    void UpdateView();
    static double CalculatePremiumValue();  // in dollars
};
