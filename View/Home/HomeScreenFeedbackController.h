#pragma once

#include "Engine/Scene/SceneObject.h"

// A button that opens a form for the player's opinion in the browser. Shown while the server asks for opinions.
class HomeScreenFeedbackController : public Component {
private:
    void OnCreated() override;
    void Initialize();
    void OnClick();
};
