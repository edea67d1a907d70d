#pragma once

#include "Engine/Text/InputField.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

// Asks for the player's name. The first time there is no way around it.
class ChangeUsernamePopup : public Popup {
public:
    Ref<InputField> inputField;
    Ref<Label> titleLabel, enterNameButtonLabel;
    Ref<SceneObject> closeButton;

    static Ref<ChangeUsernamePopup> Show(bool isTutorial);
    // Before a player stands among others: opens if there is no name yet, and says so.
    static bool TriggerForceEditNameTutorialIfNeeded();

private:
    void OnStart() override;
    void OnClose() override { inputField->Leave(); }
    void OnTyped();
    void OnClaimClicked();
};
