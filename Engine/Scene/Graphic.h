#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

class DrawList;
struct Placement;

// Base class of everything that is drawn, such as pictures and texts. Objects are drawn in the order of the tree: a parent before its
// children, and a later child over an earlier one.
class Graphic : public Component {
public:
    Colour colour;
    bool takesTouches = true;  // even if it is invisible
    bool runsOn = false;       // in a wide window, also drawn on both sides of the game; for backgrounds and what dims them

    float Alpha() const { return colour.a; }
    void SetAlpha(float alpha) { colour.a = alpha; }

    // `alpha` comes from the CanvasGroups above. It doesn't include the alpha of `colour`.
    virtual void OnDraw(DrawList& list, float alpha) {}
    virtual void OnSubtreeDrawn(DrawList& list) {}  // called after all children have been drawn; masks end here
    virtual bool Contains(Vector2 worldPoint) const;
    // Returns whether children are invisible and can't be touched at this place, because this graphic masks them.
    virtual bool HidesChildrenAt(Vector2 worldPoint) const { return false; }

    Graphic* AsGraphic() final { return this; }

    static Placement PlaceOf(const SceneObject& object);  // converts local coordinates to world coordinates

protected:
    Placement Place() const;  // PlaceOf() this object, changed by its effects, such as MirrorEffect
};
