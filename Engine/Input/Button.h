#pragma once

#include "Engine/Input/TouchHandler.h"
#include "Engine/Scene/DrawOrder.h"
#include "Utility/Event.h"

// The plain button: press and release on it raise `click`, when it and the groups above are interactable.
class Button : public Component, public TouchHandler {
public:
    bool interactable = true;
    bool leadsOut = false;  // and costs nothing, like the cross of a popup: Escape taps it, and several may be closed in a quick row
    Event<> click{"click"};

    bool IsInteractable() const { return interactable && IsEnabled() && DrawOrder::IsInteractable(Object()); }
    void OnClick(const Touch& touch) override;
};
