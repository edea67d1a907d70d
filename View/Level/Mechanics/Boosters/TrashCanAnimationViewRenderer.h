#pragma once

#include "Engine/Scene/SceneObject.h"

class CardViewRenderer;

// A bin that comes up from below, swallows cards and leaves again.
class TrashCanAnimationViewRenderer : public Component {
public:
    Ref<SceneObject> trashCover, entryPoint;

    Routine FlyIn(float screenHeight);
    Routine Swallow(Ref<CardViewRenderer> card);
    Routine FlyOut(float screenHeight);

private:
    Routine Open();

    Vector3 _closedCoverPosition;
};
