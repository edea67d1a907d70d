#pragma once

#include "Engine/Routines/Routine.h"

// Loads the sprites of a scene before the player returns to it. The scene will show many of the same sprites as before, and loading them
// all at once would stop the game for a moment.
class SceneSprites {
public:
    static void RecordSprites();  // stores which sprites the current scene shows; call this before leaving the scene
    static Routine Preload(std::string scene);  // loads a few sprites in each frame
};
