#include "Engine/Input/Finger.h"

#include "Engine/Input/Input.h"
#include "Engine/Scene/DrawOrder.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Scene/World.h"

// Returns where a player could tap this object, or nothing if touches are disabled or something else covers the object.
std::optional<Vector2> Finger::FindTapPoint(const SceneObject& object) {
    if (!object.IsActive() || !Input::IsEnabled())
        return std::nullopt;

    auto rect = object.WorldRect();
    Rect screen{{}, World::Get().ScreenSize()};
    // Try the middle first, then the middle of each quarter, in case the object is partly covered.
    for (auto part : {Vector2{0.5f, 0.5f}, {0.25f, 0.25f}, {0.75f, 0.25f}, {0.25f, 0.75f}, {0.75f, 0.75f}}) {
        auto place = rect.min + rect.Size() * part;
        if (!screen.Contains(place))
            continue;

        auto touched = DrawOrder::FindGraphicAt(place);
        if (!touched)
            continue;
        // The object may lie on the graphic that gets the touch, for example if it is the text of a button.
        auto& touchedObject = touched->Object();
        if (&touchedObject == &object || touchedObject.IsDescendantOf(object) || object.IsDescendantOf(touchedObject))
            return place;
    }
    return std::nullopt;
}

bool Finger::Tap(const SceneObject& object) {
    auto place = FindTapPoint(object);
    if (place)
        Input::Tap(*place);
    return place.has_value();
}
