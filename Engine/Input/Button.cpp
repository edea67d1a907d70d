/*
 * Checks at each click whether the button may react, and raises `click` only then.
 */
#include "Engine/Input/Button.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(Button, Component, interactable, leadsOut, costs, click)

void Button::OnEnabled() { _enabledAt = Time::RealNow(); }

bool Button::IsInteractable() const {
    // Enabled at 10.0, a button with `costs` ignores clicks until 11.0; enabling it again restarts
    // the wait.
    bool isTooNewToPay = costs && Time::RealNow() < _enabledAt + 1;  // the player may not have seen the price yet
    return interactable && !isTooNewToPay && IsEnabled() && DrawOrder::IsInteractable(Object());
}

void Button::OnClick(const Touch&) {
    if (IsInteractable())
        click.Raise();
}
