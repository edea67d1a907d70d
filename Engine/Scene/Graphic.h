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
    bool runsOn = false;       // in a wide window, also drawn beside the game; for backgrounds and what dims them

    float Alpha() const { return colour.a; }
    void SetAlpha(float alpha) { colour.a = alpha; }

    // `alpha` is the transparency from the CanvasGroups above. That of `colour` isn't included.
    virtual void OnDraw(DrawList& list, float alpha) {}
    virtual void OnSubtreeDrawn(DrawList& list) {}  // after all children have been drawn; ends a mask
    virtual bool Contains(Vector2 worldPoint) const;
    // Returns whether children are invisible and can't be touched at this place, because this graphic masks them.
    virtual bool CutsOff(Vector2 worldPoint) const { return false; }

    Graphic* AsGraphic() final { return this; }

    static Placement PlaceOf(const SceneObject& object);  // converts local coordinates to world coordinates

protected:
    Placement Place() const;  // the same for this object, with effects that mirror it
};
