#include "Engine/Lists/TouchArea.h"

#include "Engine/Images/RawImage.h"
#include "Engine/Scene/SceneObject.h"

void MakeTouchable(SceneObject& content) {
    if (!content.Find<RawImage>())
        content.Add<RawImage>()->SetAlpha(0);
}
