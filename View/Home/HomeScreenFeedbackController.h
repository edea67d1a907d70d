#pragma once

#include "Engine/Scene/SceneObject.h"

// Asks for the player's opinion while the server wants to know it. Opens the form in the browser.
class HomeScreenFeedbackController : public Component {
private:
    void OnCreated() override;
    void Initialize();
    void OnClick();
};
