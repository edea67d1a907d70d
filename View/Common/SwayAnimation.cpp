#include "View/Common/SwayAnimation.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(SwayAnimation, Component, pause, angle, turnTime, rest)

// Lets the object hang and sway: to one side, to the other, and back to the middle, again and again.
void SwayAnimation::OnEnabled() {
    _originalRotation = Object().LocalRotation();
    _sway = Tween::Sequence().On(*this);
    auto turn = [&](float degrees, float duration) {
        _sway.Append(Tween::LocalRotate(Object(), {0, 0, degrees}, duration, RotateMode::AddLocal));
    };

    _sway.AppendInterval(pause);
    turn(angle, turnTime);
    _sway.AppendInterval(rest);
    turn(-2 * angle, 2 * turnTime);
    _sway.AppendInterval(rest);
    turn(angle, turnTime);
    _sway.Loop(-1);
}

// Straightens the object, so that it hangs straight when it is shown again.
void SwayAnimation::OnDisabled() {
    _sway.Kill();
    Object().SetLocalRotation(_originalRotation);
}
