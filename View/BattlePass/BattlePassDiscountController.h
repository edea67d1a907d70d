#pragma once

#include "Engine/Text/Label.h"

// How much the gifts are worth that the pass would bring right now, measured by its price. Chests count nothing.
class BattlePassDiscountController : public Component {
public:
    Ref<Label> lblDiscount;

private:
    void OnCreated() override;
    void UpdateView();
    static double CalculatePremiumValue();  // in dollars
};
