#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Record.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

#include <string>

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
};

enum class ColourMode : uint8_t { None, Grayscale };
ENUM_NAMES(ColourMode, None, Grayscale)

// Takes the colour away from what is locked or off.
class ColourEffect : public ImageEffect {
public:
    ColourMode mode = ColourMode::None;

    bool IsVisible() const override { return mode != ColourMode::None && effectFactor > 0; }
    void Change(QuadEffect& effect) const override;
};

// Turns the colours round the colour circle, makes them stronger or weaker, brighter or darker.
class UIHSVEffect : public ImageEffect {
public:
    float hueShift = 0;  // degrees
    float saturation = 1, value = 1;

    void SetHue(float h) { hueShift = h; }
    void SetSaturation(float s) { saturation = s; }
    void SetValue(float v) { value = v; }

    void Change(QuadEffect& effect) const override;
};

// A band of light that sweeps across. Its factor is the band's place: 0 before the left edge, 1 behind the right one.
class ShineEffect : public ImageEffect {
public:
    float width = 0.3f, brightness = 0.45f;  // of the object's width; of white
    float slope = 0.4f;
    float duration = 0.8f, loopDelay = 2;
    bool loops = false, playOnStart = false;

    ShineEffect() { effectFactor = 0; }
    void Play(bool reset = true);
    void Stop(bool reset = true);
    bool IsPlaying() const { return _isPlaying; }

    bool IsVisible() const override { return effectFactor > 0 && effectFactor < 1; }
    void Change(QuadEffect& effect) const override;

private:
    void OnStarted() override;
    void OnUpdate() override;
    void PlayFromStart() { Play(); }

    bool _isPlaying = false;
    float _pause = 0;
};

// The same shape behind, in one colour.
class ShadowEffect : public ImageEffect {
public:
    Colour effectColour = Colour::Of("#2B214280");
    Vector2 effectDistance{0, -8};

    void DrawBehind(DrawList& list, Graphic& graphic, float alpha) const override;
};

// A line in one colour around the shape.
class OutlineEffect : public ImageEffect {
public:
    Colour effectColour = Colour::Of("#FFF3DC");
    float width = 5;

    void DrawBehind(DrawList& list, Graphic& graphic, float alpha) const override;
};

class MirrorEffect : public ImageEffect {
public:
    bool horizontal = true, vertical = false;

    bool IsVisible() const override { return false; }  // costs nothing
    void Place(Placement& place, const Rect& area) const override;
};

// Shows pictures only as far as a sprite covers this object, with soft edges. For single pieces, a jigsaw's say; large
// things and masks inside masks are for SpriteMask.
class CutoutEffect : public ImageEffect {
public:
    std::string spriteName;

    void Change(QuadEffect& effect) const override;
};

// The picture comes apart along its threads: 0 whole, 1 gone.
class DissolveEffect : public ImageEffect {
public:
    Colour edgeColour = Colour::Of("#FFE9A8");
    float edgeWidth = 0.12f;
    float grainSize = 1;  // above 1: larger pieces

    DissolveEffect() { effectFactor = 0; }
    void SetInitialValues() { effectFactor = 0; }
    class Tween AnimateDissolve(float duration);

    void Change(QuadEffect& effect) const override;
};
