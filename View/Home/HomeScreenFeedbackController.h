#pragma once

#include "Engine/Scene/SceneObject.h"

// Asks for the player's opinion, as long as the server wants to know. The form opens in the browser.
class HomeScreenFeedbackController : public Component {
private:
    void OnCreated() override;
    void Initialize();
    void OnClick();
};
