#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Singletons/ActorSingletonPersistent.h"

ENUM(TooltipPosition, int32_t, Top, Bottom, Left, Right)  // the side of the target on which the bubble lies

// A bubble that points at something and explains it. It follows its target, stays on the screen, and goes with the next
// touch or with its target. TooltipMessagePopup and RewardContainerTooltip are opened with one call each.
class TooltipPopup : public Component {
public:
    float verticalPadding = 20;  // kept from the screen's sides
    Ref<SceneObject> holder;     // the bubble
    Ref<SceneObject> Arrow;

    void ShowInternal(const SceneObject& target, TooltipPosition position);
    void Close() { Object().Destroy(); }
    // Those with buttons stay while they are touched inside.
    virtual bool CloseOnInsideClick() const { return true; }

private:
    void OnLateUpdate() override;
    void UpdatePosition();
    void Place(TooltipPosition side);

    Ref<const SceneObject> _target;
    TooltipPosition _position = TooltipPosition::Top;
};

// Holds all open bubbles, above screens and popups, and closes them when a finger comes down.
class TooltipOverlay : public ActorSingletonPersistent<TooltipOverlay> {
public:
    Ref<TooltipPopup> Show(std::string_view path);

private:
    void OnCreated() override;
    void OnUpdate() override;
    void CloseAll(Vector2 touch);

    uint64_t _lastPress = 0;
};
