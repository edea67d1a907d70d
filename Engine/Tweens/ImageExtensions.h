#pragma once

#include "Utility/Living.h"

class SceneObject;

class ImageExtensions {
public:
    // Of every graphic of an object and below.
    static void SetAlpha(Ref<SceneObject> object, float alpha, bool includeInactive);
};
