#pragma once

#include "Engine/Layout/Padding.h"
#include "Engine/Scene/Graphic.h"

// Clips everything below its object to the object's rectangle. The padding makes the
// visible area smaller, so animating it can reveal things gradually.
class RectMask : public Graphic {
public:
    Padding padding;
    Ref<SceneObject> window;  // clips to the rectangle of this object instead, for things that move behind a fixed window

    RectMask() { takesTouches = false; }

    void OnDraw(DrawList& list, float alpha) override;
    void OnSubtreeDrawn(DrawList& list) override;
    bool HidesChildrenAt(Vector2 worldPoint) const override;

private:
    SceneObject& Window() const { return window ? *window : Object(); }
    Rect Area() const;
};
