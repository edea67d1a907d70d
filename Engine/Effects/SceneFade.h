#pragma once

#include "Engine/Effects/Screenshot.h"

// Fades from one scene to the next: shows a picture of the old scene over the new one, and fades it out.
class SceneFade : public Component {
public:
    static void Start();  // call this just before World::LoadScene()
    static bool IsOver();

private:
    Routine Fade();

    Screenshot _besideGame, _screen;
};
