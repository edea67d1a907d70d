#pragma once

#include "Engine/Input/TouchHandler.h"
#include "Engine/Scene/DrawOrder.h"
#include "Utility/Event.h"

// Raises `click` when it is pressed and released. Does nothing if the button or a CanvasGroup above it isn't interactable.
class Button : public Component, public TouchHandler {
public:
    bool interactable = true;
    // Set this if the button only closes something and costs nothing, like the close button of a popup. The Escape key then taps the
    // button, and the player may tap several such buttons in quick succession.
    bool leadsOut = false;
    // Set this if a tap costs something. The button then ignores taps in its first second, because the player may have aimed at something
    // that was there before.
    bool costs = false;
    // Set this to raise `click` also while touches are disabled. The callback then has to remember the tap until they are enabled.
    bool acceptsEarlyTaps = false;
    Event<> click{"click"};

    bool IsInteractable() const;
    void OnClick(const Touch& touch) override;

private:
    void OnEnabled() override;
    double _enabledAt = 0;  // in Time::RealNow
};
