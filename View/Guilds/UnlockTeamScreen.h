#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"

// The page of teams before there are any: it says from which level on, then has the button that opens them.
class UnlockTeamScreen : public Component {
public:
    Ref<Label> unlockParams;  // names the level, and later what teams are good for
    Ref<SceneObject> btnUnlockHolder, loadingCircle;
    Ref<ButtonAl> btnUnlock;

private:
    void OnStarted() override;
    void OnBtnClicked();
    Routine UnlockFlow();
};
