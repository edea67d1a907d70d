#include "View/Areas/AreaGuest.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Areas/AreaPropAnimationBase.h"

COMPONENT(AreaGuest, Component, piece, before)

void AreaGuest::OnCreated() { _positionInTemplate = Object().AnchoredPosition(); }

// An animal or a thing waits in the room until a certain piece is built, then jumps onto it: the cat sleeps on the floor until there is a
// sofa. When the room opens, it is at its place without a jump.
void AreaGuest::OnUpdate() {
    bool isOnPiece = piece->IsBuilt();
    if (_isPlaced && isOnPiece == _isOnPiece)
        return;

    bool isFirstTime = !_isPlaced;
    _isPlaced = true;
    _isOnPiece = isOnPiece;
    Tween::KillAll(Object());

    Vector2 newPosition = _positionInTemplate;
    if (!isOnPiece)
        newPosition += before;  // the offset as long as the piece isn't built

    bool jumps = isOnPiece && !isFirstTime;
    if (!jumps) {
        Object().SetAnchoredPosition(newPosition);
        return;
    }

    constexpr float JumpHeight = 160, JumpSeconds = 0.5f;
    constexpr int JumpCount = 1;
    Vector2 distance = newPosition - Object().AnchoredPosition();
    Vector3 jumpTarget = Object().LocalPosition() + Vector3{distance.x, distance.y, 0};
    Tween::LocalJump(Object(), jumpTarget, JumpHeight, JumpCount, JumpSeconds);
}
