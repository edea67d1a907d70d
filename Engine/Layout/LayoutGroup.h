#pragma once

#include "Engine/Layout/Align.h"
#include "Engine/Layout/Padding.h"
#include "Engine/Layout/SizedContent.h"
#include "Engine/Scene/Component.h"

// Lays out the active children of its object, every frame, from the top of the tree down.
class LayoutGroup : public Component, public SizedContent {
public:
    Padding padding;
    Align childAlignment = Align::UpperLeft;
    bool fitsWidth = false, fitsHeight = false;  // to what it holds

    // Now, for whoever reads the places in the same frame.
    void ArrangeNow();

protected:
    struct Child {
        SceneObject* object;
        Vector2 size;
    };
    std::vector<Child> Children() const;
    Vector2 Inner() const;  // without the padding
    // Where a block of this size begins along an axis, counted from the upper left.
    float StartOf(int axis, float size) const;
    static void Place(SceneObject& child, Vector2 upperLeft, Vector2 size);

    virtual void Arrange() = 0;

private:
    void OnLayout() override { ArrangeNow(); }
};
