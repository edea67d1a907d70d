#pragma once

#include "Engine/Scene/Component.h"

#include <vector>

// A part of the tree that is drawn in an order of its own: higher orders over lower ones, whatever the tree says.
class Canvas final : public Component {
public:
    bool overrideSorting = false;
    int sortingOrder = 0;

    Canvas* AsCanvas() override { return this; }
    static const std::vector<Canvas*>& All() { return _all; }  // that are switched on

private:
    void OnEnabled() override;
    void OnDisabled() override;

    static inline std::vector<Canvas*> _all;
};

// Lets the fingers reach what lies on a canvas. A canvas that is lifted out of the order needs its own.
class Raycaster final : public Component {};
