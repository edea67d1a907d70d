#pragma once

#include "View/Level/Mechanics/Hint/HintController.h"

// Makes the stock glow if no card fits and the player hesitates.
class NextCardHintController final : public HintController {
private:
    Patience GetPatience() const override;
    bool IsExplained() const override;
    Card* FindCard() override;
};
