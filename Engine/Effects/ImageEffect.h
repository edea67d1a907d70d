#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

class DrawList;
class Graphic;
struct Placement;
struct QuadEffect;

// Changes how the pictures and texts of its object look; several add up. A picture without one is drawn faster, so switch
// off what has no effect.
class ImageEffect : public Component {
public:
    float effectFactor = 1;      // how strong, from 0 to 1
    bool withChildren = false;   // also for everything below the object

    ImageEffect* AsEffect() final { return this; }

    virtual bool IsVisible() const { return effectFactor > 0; }
    virtual void Change(QuadEffect& effect) const {}
    virtual void DrawBehind(DrawList& list, Graphic& graphic, float alpha) const {}
    virtual void Place(Placement& place, const Rect& area) const {}

    // Draws a graphic with all effects that reach it. The order of drawing tells which objects it is inside of.
    static void Draw(DrawList& list, Graphic& graphic, float alpha);
    static size_t Enter(const SceneObject& object);
    static void Leave(size_t before);

protected:
    // The shape of a graphic in one colour.
    static void DrawSilhouette(DrawList& list, Graphic& graphic, const Colour& colour, float alpha, Vector2 shift);
    void SetArea(QuadEffect& effect) const;  // for effects that change across the object
};
