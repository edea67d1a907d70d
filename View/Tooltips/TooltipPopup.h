#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Singletons/ActorSingletonPersistent.h"

ENUM(TooltipPosition, int32_t, Top, Bottom, Left, Right)  // the side of the target on which the tooltip lies

// Base of all tooltips. A tooltip points at its target and follows it, but stays on the screen. It closes with the next touch, or when its
// target is destroyed. TooltipMessagePopup and RewardContainerTooltip open with a single call each.
class TooltipPopup : public Component {
public:
    float verticalPadding = 20;  // distance from the sides of the screen
    Ref<SceneObject> holder;     // the visible tooltip
    Ref<SceneObject> Arrow;

    void ShowInternal(const SceneObject& target, TooltipPosition position);
    void Close() { Object().Destroy(); }
    // Tooltips with buttons return false, so that a tap inside doesn't close them.
    virtual bool CloseOnInsideClick() const { return true; }

private:
    void OnLateUpdate() override;
    void UpdatePosition();
    void Place(TooltipPosition side);

    Ref<const SceneObject> _target;
    TooltipPosition _position = TooltipPosition::Top;
};

// Holds all open tooltips, above screens and popups, and closes them when a finger touches the screen.
class TooltipOverlay : public ActorSingletonPersistent<TooltipOverlay> {
public:
    Ref<TooltipPopup> Show(std::string_view path);

private:
    void OnCreated() override;
    void OnUpdate() override;
    void CloseAll(Vector2 touch);

    uint64_t _lastPress = 0;
};
