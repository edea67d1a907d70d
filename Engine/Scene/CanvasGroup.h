#pragma once

#include "Engine/Scene/Component.h"

// Shows or fades everything below at once, and switches its buttons off.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool interactable = true;
    bool blocksTouches = true;

    // Out of sight and out of reach, while all below goes on.
    void SetSeen(bool isSeen) {
        alpha = isSeen ? 1 : 0;
        interactable = blocksTouches = isSeen;
    }

    CanvasGroup* AsGroup() override { return this; }
};
