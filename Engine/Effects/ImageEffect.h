#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

class DrawList;
class Graphic;
struct Placement;
struct QuadEffect;

// Base class of components that change how the pictures and texts of their object look. Several can be combined. Pictures without an
// effect are drawn faster, so disable an effect that shows nothing.
class ImageEffect : public Component {
public:
    float effectFactor = 1;     // strength of the effect, from 0 to 1
    bool withChildren = false;  // also changes everything below the object

    ImageEffect* AsEffect() final { return this; }

    virtual bool IsVisible() const { return effectFactor > 0; }
    virtual void Change(QuadEffect& effect) const {}
    virtual void DrawBehind(DrawList& list, Graphic& graphic, float alpha) const {}
    virtual void Place(Placement& place, const Rect& area) const {}

    // Draws a graphic with its own effects and with the withChildren effects of the objects above it. To collect these effects,
    // DrawOrder calls PushInheritedEffects() before it draws an object and its children, and PopInheritedEffects() with the result of
    // PushInheritedEffects() afterwards.
    static void Draw(DrawList& list, Graphic& graphic, float alpha);
    static size_t PushInheritedEffects(const SceneObject& object);
    static void PopInheritedEffects(size_t previousCount);

protected:
    // Draws only the shape of a graphic, in one colour.
    static void DrawSilhouette(DrawList& list, Graphic& graphic, const Colour& colour, float alpha, Vector2 shift);
    void SetArea(QuadEffect& effect) const;  // call it in Change() if the effect varies across the object
};
