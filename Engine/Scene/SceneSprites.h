#pragma once

#include "Engine/Routines/Routine.h"

// Loads the sprites of a scene before the player returns to it. The scene will show much of what it showed before, and loading all that
// at once would stop the game for a moment.
class SceneSprites {
public:
    static void Remember();  // stores what the current scene shows; call it before leaving the scene
    static Routine Preload(std::string scene);  // loads a few in each frame
};
