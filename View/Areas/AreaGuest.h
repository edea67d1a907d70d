#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Utility/Vector.h"

class AreaPropAnimationBase;

// An object that is in the room from the start and moves when `piece` is built: the cat sleeps on the floor until there is a sofa.
class AreaGuest : public Component {
public:
    Ref<AreaPropAnimationBase> piece;
    Vector2 before;  // while the piece isn't built: offset from the place in the template

private:
    void OnCreated() override;
    void OnUpdate() override;

    Vector2 _positionInTemplate;
    bool _isOnPiece = true;
    bool _isPlaced = false;
};
