#pragma once

#include "Utility/Trackable.h"

class SceneObject;

class ImageExtensions {
public:
    // Sets the alpha of every graphic on the object and below it.
    static void SetAlpha(Ref<SceneObject> object, float alpha, bool includeInactive);
};
