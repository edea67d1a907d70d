#pragma once

#include "Engine/Input/TouchHandler.h"
#include "Engine/Scene/Component.h"
#include "Utility/Event.h"

// Shows a value between min and max with a fill and a handle. If it is interactable, the player can change the value.
class Slider : public Component, public TouchHandler {
public:
    float min = 0, max = 1, value = 0;
    bool interactable = false;
    bool hidesEmptyFill = false;
    Ref<SceneObject> fill, handle;  // the fill is stretched and the handle moved along this object's width
    Event<> changed{"changed"};

    float Value() const { return value; }
    void SetValue(float newValue);
    float Part() const { return max > min ? (value - min) / (max - min) : 0; }

private:
    void OnCreated() override { UpdateFillAndHandle(); }
    bool AcceptsDrags() const override { return interactable; }
    void OnPress(const Touch& touch) override { SetValueFromTouch(touch); }
    void OnDrag(const Touch& touch) override { SetValueFromTouch(touch); }
    void SetValueFromTouch(const Touch& touch);
    void UpdateFillAndHandle();
};
