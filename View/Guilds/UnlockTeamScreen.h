#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"

// The page of the teams before they are unlocked. Shows which level the player has to reach, and then the button that unlocks the teams.
class UnlockTeamScreen : public Component {
public:
    Ref<Label> unlockParams;  // names the required level; once the player has reached it, the template's text explains teams
    Ref<SceneObject> btnUnlockHolder, loadingCircle;
    Ref<ButtonAl> btnUnlock;

private:
    void OnStarted() override;
    void OnBtnClicked();
    Routine UnlockFlow();
};
