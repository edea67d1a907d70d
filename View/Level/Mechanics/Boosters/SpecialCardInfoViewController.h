#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "View/Level/TableInfoController.h"

// Lets the player choose a card for a booster: the next card that is tapped gets it.
class SpecialCardInfoViewController : public TableInfoController {
public:
    RewardType ActiveBooster() const { return _activeBooster; }  // None if the player isn't choosing
    void Show(RewardType booster);  // does nothing if no card can take the booster

    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    void OnHidden() override;

    RewardType _activeBooster = RewardType::None;
};
