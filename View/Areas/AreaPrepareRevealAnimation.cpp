#include "View/Areas/AreaPrepareRevealAnimation.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(AreaPrepareRevealAnimation, Component, animationDiff, animationDuration)

void AreaPrepareRevealAnimation::SlideTo(Vector2 position) {
    StopAnimation();
    _slide = Tween::AnchoredMove(Object(), position, animationDuration);
}

void AreaPrepareRevealAnimation::MoveInstantlyTo(Vector2 position) {
    StopAnimation();
    Object().SetAnchoredPosition(position);
}
