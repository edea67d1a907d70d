#pragma once

#include "View/Level/Mechanics/Hint/HintController.h"

// Makes the stock glow if no card fits and the player hesitates.
class NextCardHintController final : public HintController {
private:
    HintLimits GetHintLimits() const override;
    bool HasTutorialNow() const override;
    Card* FindCard() override;
};
