#pragma once

#include "Engine/Layout/Align.h"
#include "Engine/Layout/Padding.h"
#include "Engine/Layout/SizedContent.h"
#include "Engine/Scene/Component.h"

// Base class of components that arrange the active children of their object. Runs in every frame, parents first.
class LayoutGroup : public Component, public SizedContent {
public:
    Padding padding;
    Align childAlignment = Align::UpperLeft;
    bool fitsWidth = false, fitsHeight = false;  // resizes the object to fit its children

    // Arranges the children immediately, for code that needs their places in the same frame.
    void ArrangeNow();

protected:
    struct Child {
        SceneObject* object;
        Vector2 size;
    };
    std::vector<Child> Children() const;
    Vector2 Inner() const;  // the object's size without the padding
    // Returns where a block of this size begins on an axis (0: x, 1: y),
    // measured from the upper left corner. Depends on childAlignment.
    float StartOf(int axis, float size) const;
    static void Place(SceneObject& child, Vector2 upperLeft, Vector2 size);

    virtual void Arrange() = 0;

private:
    void OnLayout() override { ArrangeNow(); }
};
