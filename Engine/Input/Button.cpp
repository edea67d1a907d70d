#include "Engine/Input/Button.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(Button, Component, interactable, leadsOut, click)

void Button::OnClick(const Touch&) {
    if (IsInteractable())
        click.Raise();
}
