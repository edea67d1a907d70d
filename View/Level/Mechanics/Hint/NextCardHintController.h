#pragma once

#include "View/Level/Mechanics/Hint/HintController.h"

// The stock glows when no card fits.
class NextCardHintController final : public HintController {
private:
    Patience GetPatience() const override;
    bool IsExplained() const override;
    Card* FindCard() override;
};
