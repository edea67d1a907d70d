#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Utility/Vector.h"

class AreaPropAnimationBase;

// Something that is in the room from the start and moves when a certain piece is built: the cat sleeps on the floor until there is a sofa.
class AreaGuest : public Component {
public:
    Ref<AreaPropAnimationBase> piece;
    Vector2 before;  // offset from its place in the template until then

private:
    void OnCreated() override;
    void OnUpdate() override;

    Vector2 _place;
    bool _isOnPiece = true;
    bool _isSettled = false;
};
