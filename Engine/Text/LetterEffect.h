#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Text/TextLayout.h"
#include "Engine/Tweens/Ease.h"
#include "Utility/Event.h"

// Base class of effects that move the letters of the Label on the same object.
class LetterEffect : public Component {
public:
    virtual void Bend(TextLayout& layout) const {}  // called once when a text has been laid out
    virtual bool IsPlaying() const { return false; }
    virtual void Animate(TextLayout& layout) const {}  // called in each frame while it plays, with the letters at their normal places
};

// Bends the text of a label along a curve. Each letter moves up by the value of the curve and is rotated by its slope.
class InksWarpText : public LetterEffect {
public:
    Curve vertexCurve;
    float yCurveScaling = 10;  // world units for each unit of the curve

    void WarpText();  // call it after changing the curve
    void Bend(TextLayout& layout) const override;

    static void Warp(TextLayout& layout, const Curve& curve, float height);

private:
    void OnEnabled() override { WarpText(); }
    void OnDisabled() override { WarpText(); }
};

// Like InksWarpText, but with a wave as its default curve. For banners.
class CurvedInksetAddon : public LetterEffect {
public:
    Curve VertexCurve{{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};
    float CurveScale = 1;  // 1: ten world units for each unit of the curve
    bool wrapOnStart = true;

    void WarpText();
    void Bend(TextLayout& layout) const override;

private:
    bool _isWarped = false;
};

// Shows the letters one after another, each with an animation.
class LetterEntry : public LetterEffect {
public:
    float letterDelay = 0.035f, duration = 0.35f;
    Ease ease = Ease::OutBack;
    Vector2 fromOffset{0, -40};
    float fromScale = 0.2f, fromDegrees = 0;
    bool playOnStart = false;
    Event<> finished{"letters have come in"};

    void Play();
    bool IsPlaying() const override { return _time >= 0; }
    void Animate(TextLayout& layout) const override;

private:
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;
    void Finish();

    float _time = -1;
};
