#pragma once

#include "Engine/Scene/Component.h"

#include <vector>

// If overrideSorting is set, its object and everything below it are drawn by sortingOrder
// instead of their place in the tree. Higher numbers cover lower ones.
class Canvas final : public Component {
public:
    bool overrideSorting = false;
    int sortingOrder = 0;

    Canvas* AsCanvas() override { return this; }
    static const std::vector<Canvas*>& All() { return _all; }  // all that are enabled

private:
    void OnEnabled() override;
    void OnDisabled() override;

    static inline std::vector<Canvas*> _all;
};

// Lets the things on a canvas receive touches. Each Canvas needs its own Raycaster on the same object.
class Raycaster final : public Component {};
