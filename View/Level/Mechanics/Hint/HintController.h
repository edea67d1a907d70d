#pragma once

#include "View/Level/LevelPart.h"

class SolitaireEngine;

// Makes the best card glow if the player hesitates, until the next move. Only works in the first levels, and if hints are switched on in
// the player's settings.
class HintController : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnLevelSettled() override;
    void HideHints();  // also starts to wait for the next hint

    // Returns the best card to tap now, or null. If a power-up lies on the waste, returns the card that the power-up should take.
    static Card* FindBestCard(SolitaireEngine& engine);

protected:
    struct HintLimits {
        int32_t lastLevel;
        float seconds;
    };
    virtual HintLimits GetHintLimits() const;
    virtual bool HasTutorialNow() const;  // true if a tutorial already explains what to do, or is about to
    virtual Card* FindCard();  // null if there is nothing to show now

    Ref<LevelViewController> _levelViewController;

private:
    Routine WaitAndShow();
    bool Show();

    Card* _hintedCard = nullptr;
};
