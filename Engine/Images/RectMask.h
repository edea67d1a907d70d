#pragma once

#include "Engine/Layout/Padding.h"
#include "Engine/Scene/Graphic.h"

// Shows what lies below it only inside its object's rectangle. The padding takes room away, so a tweened one wipes in what
// is behind.
class RectMask : public Graphic {
public:
    Padding padding;
    Ref<SceneObject> window;  // whose rectangle it is instead, for whatever moves behind one that doesn't

    RectMask() { takesTouches = false; }

    void OnDraw(DrawList& list, float alpha) override;
    void OnDrawnBelow(DrawList& list) override;
    bool CutsOff(Vector2 worldPoint) const override;

private:
    SceneObject& Window() const { return window ? *window : Object(); }
    Rect Area() const;
};
