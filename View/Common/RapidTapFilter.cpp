#include "View/Common/RapidTapFilter.h"

#include "Engine/Input/Input.h"
#include "View/Common/ToolHint.h"

bool RapidTapFilter::HasNoRecentTap(const Rect& area) {
    constexpr double SecondsOfRest = 1.5;
    return Input::SecondsSinceTapIn(area) >= SecondsOfRest;
}

// Returns whether the player has really meant to spend something. A tap that quickly follows another one at the same place may be an
// accident. Then the price shakes instead.
bool RapidTapFilter::Accepts(SceneObject& price) {
    constexpr Vector2 reach{100, 100};  // more than the width of a finger, because repeated taps drift
    auto finger = Input::LastPosition();
    return Accepts(price, {finger - reach, finger + reach});
}

bool RapidTapFilter::Accepts(SceneObject& price, const Rect& area) {
    if (HasNoRecentTap(area))
        return true;
    ToolHint::Refuse(price);
    return false;
}
