#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

class DrawList;
struct Placement;

// Something that is drawn at its object's place: a picture, a text. Objects are drawn in the order of the tree, a parent
// before its children, a later child over an earlier one.
class Graphic : public Component {
public:
    Colour colour;
    bool takesTouches = true;  // also when nothing of it can be seen
    bool runsOn = false;       // beside the screen, too, where the window is wider: the cloth, and what dims it

    float Alpha() const { return colour.a; }
    void SetAlpha(float alpha) { colour.a = alpha; }

    // `alpha` is what the groups above leave of it, without its own colour's.
    virtual void OnDraw(DrawList& list, float alpha) {}
    virtual void OnDrawnBelow(DrawList& list) {}  // after all children: where a mask ends
    virtual bool Contains(Vector2 worldPoint) const;
    // Whether children are cut off at this place, to the eye and to the finger.
    virtual bool CutsOff(Vector2 worldPoint) const { return false; }

    Graphic* AsGraphic() final { return this; }

    static Placement PlaceOf(const SceneObject& object);  // from its own space to the world

protected:
    Placement Place() const;  // that of the object, mirrored if need be
};
