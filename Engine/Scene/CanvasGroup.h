#pragma once

#include "Engine/Scene/Component.h"

// Shows or fades everything below at once, and switches its buttons off.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool interactable = true;
    bool blocksTouches = true;

    CanvasGroup* AsGroup() override { return this; }
};
