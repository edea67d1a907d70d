#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "View/Level/TableInfoController.h"

// Holds the booster that the player has armed: the next card that is tapped gets it.
class SpecialCardInfoViewController : public TableInfoController {
public:
    RewardType ActiveBooster() const { return _activeBooster; }  // None when none is armed
    void Show(RewardType booster);  // unless no card could take it

    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    void OnHidden() override;

    RewardType _activeBooster = RewardType::None;
};
