#include "View/Areas/AreaGuest.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Areas/AreaPropAnimationBase.h"

COMPONENT(AreaGuest, Component, piece, before)

void AreaGuest::OnCreated() { _place = Object().AnchoredPosition(); }

void AreaGuest::OnUpdate() {
    if (piece->IsStanding() == _isOnPiece && _isSettled)
        return;
    _isOnPiece = piece->IsStanding();
    Vector2 place = _isOnPiece ? _place : _place + before;
    Tween::KillAll(Object());
    if (std::exchange(_isSettled, true) && _isOnPiece)
        Tween::LocalJump(
            Object(),
            Object().LocalPosition() + Vector3{place.x - Object().AnchoredPosition().x, place.y - Object().AnchoredPosition().y, 0}, 160, 1,
            0.5f);
    else
        Object().SetAnchoredPosition(place);
}
