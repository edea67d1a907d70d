#pragma once

#include "Engine/Scene/Component.h"

// Sets the transparency of its object and everything below it at once, and can disable their buttons and touches.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool interactable = true;
    bool blocksTouches = true;

    // Hides all of it and disables its touches. Unlike with SetActive(false), its components and routines continue to run.
    void SetSeen(bool isSeen) {
        alpha = isSeen ? 1 : 0;
        interactable = blocksTouches = isSeen;
    }

    CanvasGroup* AsGroup() override { return this; }
};
