#pragma once

#include "Engine/Routines/Routine.h"

class SceneObject;

// Animates the picture of a button, in order to show that the button would help now. At the end the picture is
// as before, even if the animation is interrupted.
class ToolHint {
public:
    static Routine Play(Ref<SceneObject> picture, float delay);
    // Shakes the picture of a button that was tapped but wouldn't help, or a price that was tapped too soon (RapidTapFilter).
    static void Refuse(SceneObject& picture);
};
