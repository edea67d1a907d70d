#include "View/Areas/AreaPrepareRevealAnimation.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(AreaPrepareRevealAnimation, Component, animationDiff, animationDuration)

void AreaPrepareRevealAnimation::SlideTo(Vector2 place) {
    StopAnimation();
    _slide = Tween::AnchoredMove(Object(), place, animationDuration);
}

void AreaPrepareRevealAnimation::PutTo(Vector2 place) {
    StopAnimation();
    Object().SetAnchoredPosition(place);
}
