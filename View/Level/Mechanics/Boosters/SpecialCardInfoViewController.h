#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "View/Level/TableInfoController.h"

// Lets the player choose a card for a booster, which is then used on the next card that the player taps.
class SpecialCardInfoViewController : public TableInfoController {
public:
    RewardType ActiveBooster() const { return _activeBooster; }  // None if the player isn't choosing
    void Show(RewardType booster);  // does nothing if the booster can't be used on any card

    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    void OnHidden() override;

    RewardType _activeBooster = RewardType::None;
};
