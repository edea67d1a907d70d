#pragma once

#include "View/Level/LevelPart.h"

class SolitaireEngine;

// Whoever hesitates sees the best card glow, until the next move. Only in the first levels, and unless it is switched off.
class HintController : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnLevelSettled() override;
    void HideHints();  // and waits anew

    // Of those that can be tapped now, if there are any. For a power-up on the waste: the one that it should take.
    static Card* FindBestCard(SolitaireEngine& engine);

protected:
    struct Patience {
        int32_t lastLevel;
        float seconds;
    };
    virtual Patience GetPatience() const;
    virtual bool IsExplained() const;  // a lesson shows just that, or will
    virtual Card* FindCard();  // none: there is nothing to show now

    Ref<LevelViewController> _levelViewController;

private:
    Routine WaitAndShow();
    bool Show();

    Card* _hinted = nullptr;
};
