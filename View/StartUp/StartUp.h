#pragma once

#include "View/Title/TitleScreen.h"

// The road from the start of the program to the first level.
class StartUp : public Component {
public:
    Ref<TitleScreen> title;

private:
    void OnStarted() override;
    Routine GetReady();
};
