#pragma once

#include "Engine/Routines/Routine.h"

// A scene that comes back shows much of what it showed before. Reading that takes long enough to be seen, so it is done while the
// player still looks at something else.
class SceneSprites {
public:
    static void Remember();  // of the running scene, which is about to be left
    static Routine ReadAgain(std::string scene);  // a few in each frame
};
