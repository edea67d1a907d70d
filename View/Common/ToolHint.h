#pragma once

#include "Engine/Routines/Routine.h"

class SceneObject;

// A button catches the eye: what it has would help now. Its picture hops and waggles, and lies as before in the end, also when
// that is cut short.
class ToolHint {
public:
    static Routine Play(Ref<SceneObject> picture, float delay);
    static void Refuse(SceneObject& picture);  // a button was tapped, but wouldn't help; or its price, for which a tap came too soon
};
