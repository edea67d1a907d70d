#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"

// The page of the teams before they are unlocked. Shows which level that takes, then the button that unlocks them.
class UnlockTeamScreen : public Component {
public:
    Ref<Label> unlockParams;  // the level that it takes; the template's text explains teams once the player has reached it
    Ref<SceneObject> btnUnlockHolder, loadingCircle;
    Ref<ButtonAl> btnUnlock;

private:
    void OnStarted() override;
    void OnBtnClicked();
    Routine UnlockFlow();
};
