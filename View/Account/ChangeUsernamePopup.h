#pragma once

#include "Engine/Text/InputField.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

// Asks for the player's name. In the tutorial, the popup has no close button.
class ChangeUsernamePopup : public Popup {
public:
    Ref<InputField> inputField;
    Ref<Label> titleLabel, enterNameButtonLabel;
    Ref<SceneObject> closeButton;

    static Ref<ChangeUsernamePopup> Show(bool isTutorial);
    // Call this before other players can see this player, for example on a leaderboard. Opens the popup and
    // returns true if the player hasn't chosen a name yet.
    static bool TriggerForceEditNameTutorialIfNeeded();

private:
    void OnStart() override;
    void OnClose() override { inputField->Leave(); }
    void OnTyped();
    void OnClaimClicked();
};
