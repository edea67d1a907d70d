#pragma once

#include "Engine/Scene/Component.h"

#include <vector>

// If overrideSorting is set, the canvas's object and everything below it are drawn by sortingOrder instead of their place in the tree.
// Canvases with a higher sortingOrder cover those with a lower one.
class Canvas final : public Component {
public:
    bool overrideSorting = false;
    int sortingOrder = 0;

    Canvas* AsCanvas() override { return this; }
    static const std::vector<Canvas*>& All() { return _all; }  // all enabled canvases

private:
    void OnEnabled() override;
    void OnDisabled() override;

    static inline std::vector<Canvas*> _all;
};

// Lets the objects on a canvas receive touches. Each Canvas needs its own Raycaster on the same object.
class Raycaster final : public Component {};
