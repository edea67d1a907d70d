#pragma once

#include "Engine/Effects/Screenshot.h"

// Fades from one scene into the next: a picture of the old one lies over the new one and goes.
class SceneFade : public Component {
public:
    static void Start();  // together with World::LoadScene
    static bool IsOver();

private:
    Routine Fade();

    Screenshot _cloth, _screen;
};
