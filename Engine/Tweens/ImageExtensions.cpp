#include "Engine/Tweens/ImageExtensions.h"

#include "Engine/Scene/Graphic.h"
#include "Engine/Scene/SceneObject.h"

void ImageExtensions::SetAlpha(Ref<SceneObject> object, float alpha, bool includeInactive) {
    if (object)
        for (auto& graphic : object->FindAllInSubtree<Graphic>(includeInactive))
            graphic->SetAlpha(alpha);
}
