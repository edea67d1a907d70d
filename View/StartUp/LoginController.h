#pragma once

#include "View/Title/TitleScreen.h"

// The road from the start of the program to the first level: services, login, and then the player's tap.
class LoginController : public Component {
public:
    Ref<TitleScreen> title;

    static inline int FirstLevel = 0;  // above 0: begin with this level at once, as somebody who has reached it

private:
    void OnStarted() override;
    void Initialize();
    Routine TryToLogin();
    void LoadNextScene();
};
