#pragma once

#include "Engine/Scene/Component.h"

// Sets the transparency of its object and everything below it at once, and can disable their buttons and touches.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool interactable = true;
    bool blocksTouches = true;

    // Shows or hides the object and everything below it. Hidden objects get no touches, but their components and routines continue to
    // run, unlike with SetActive(false).
    void SetVisible(bool isSeen) {
        alpha = isSeen ? 1 : 0;
        interactable = blocksTouches = isSeen;
    }

    CanvasGroup* AsGroup() override { return this; }
};
