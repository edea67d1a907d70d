#include "Engine/Text/LetterEffect.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Text/Label.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(LetterEffect, Component)
COMPONENT(InksWarpText, LetterEffect, vertexCurve, yCurveScaling, WarpText)
COMPONENT(CurvedInksetAddon, LetterEffect, VertexCurve, CurveScale, wrapOnStart, WarpText)
COMPONENT(LetterEntry, LetterEffect, letterDelay, duration, ease, fromOffset, fromScale, fromDegrees, playOnStart, finished, Play)

// Bends a text along a curve: moves each letter up by the value of the curve at its place, and rotates it by the slope there.
void InksWarpText::Warp(TextLayout& layout, const Curve& curve, float height) {
    float left = layout.Bounds().min.x, width = layout.Bounds().Size().x;
    if (width <= 0)
        return;

    constexpr float Step = 0.0001f;
    for (auto& letter : layout.Letters()) {
        Vector2 middle{(letter.face.corners[0].x + letter.face.corners[2].x) / 2, letter.base.y};
        float time = (middle.x - left) / width;  // 0 at the left end of the text, 1 at its right end
        float rise = height * curve.At(time);
        float slope = height * (curve.At(time + Step) - curve.At(time)) / (Step * width);
        letter.Move({0, rise}, std::atan(slope) * 180 / std::numbers::pi_v<float>, middle);
    }
}

void InksWarpText::WarpText() {
    if (auto label = Object().Find<Label>())
        label->ResetLetters();
}

void InksWarpText::Bend(TextLayout& layout) const { Warp(layout, vertexCurve, yCurveScaling); }

void CurvedInksetAddon::WarpText() {
    _isWarped = true;
    if (auto label = Object().Find<Label>())
        label->ResetLetters();
}

void CurvedInksetAddon::Bend(TextLayout& layout) const {
    if (wrapOnStart || _isWarped)
        InksWarpText::Warp(layout, VertexCurve, 10 * CurveScale);
}

void LetterEntry::OnStarted() {
    if (playOnStart)
        Play();
}

void LetterEntry::Play() { _time = 0; }

// Advances the animation in which the letters of a text appear one after another. Animate() moves the letters when the text is drawn.
void LetterEntry::OnUpdate() {
    if (!IsPlaying())
        return;

    _time += Time::Delta();
    auto label = Object().Find<Label>();
    size_t letterCount = label ? label->Layout().Letters().size() : 0;
    float endTime = duration + letterDelay * static_cast<float>(letterCount);
    if (_time >= endTime)
        Finish();
}

// Raises `finished` even if the text is hidden during the animation. Otherwise, code that waits for the letters would never continue.
void LetterEntry::OnDisabled() {
    if (IsPlaying() && !Object().IsBeingDestroyed())
        Finish();
}

void LetterEntry::Finish() {
    _time = -1;
    finished.Raise();
}

// Moves, scales and fades in each letter. Each one starts letterDelay seconds after the one before it.
void LetterEntry::Animate(TextLayout& layout) const {
    float letterStart = 0;
    for (auto& letter : layout.Letters()) {
        float progress = std::clamp((_time - letterStart) / std::max(duration, 0.001f), 0.0f, 1.0f);
        float remaining = 1 - Eased(ease, progress);
        Vector2 middle = (letter.face.corners[0] + letter.face.corners[2]) * 0.5f;
        letter.Move(fromOffset * remaining, fromDegrees * remaining, middle, std::lerp(1, fromScale, remaining));
        letter.colour.a *= std::min(progress * 3, 1.0f);  // opaque after a third of the animation
        letterStart += letterDelay;
    }
}
