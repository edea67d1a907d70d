#include "View/Common/TapRhythm.h"

#include "Engine/Input/Input.h"
#include "View/Common/ToolHint.h"

bool TapRhythm::HasRested(const Rect& area) {
    constexpr double SecondsOfRest = 1.5;
    return Input::RestIn(area) >= SecondsOfRest;
}

bool TapRhythm::Accepts(SceneObject& price) {
    constexpr Vector2 reach{100, 100};  // more than the width of a finger, because repeated taps drift
    auto finger = Input::LastPosition();
    return Accepts(price, {finger - reach, finger + reach});
}

bool TapRhythm::Accepts(SceneObject& price, const Rect& area) {
    if (HasRested(area))
        return true;
    ToolHint::Refuse(price);
    return false;
}
