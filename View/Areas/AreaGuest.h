#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Utility/Vector.h"

class AreaPropAnimationBase;

// Lives in the room from the start, and moves once a certain piece stands: the cat sleeps on the floor until there is a sofa.
class AreaGuest : public Component {
public:
    Ref<AreaPropAnimationBase> piece;
    Vector2 before;  // how far from its place it lies until then

private:
    void OnCreated() override;
    void OnUpdate() override;

    Vector2 _place;
    bool _isOnPiece = true;
    bool _isSettled = false;
};
