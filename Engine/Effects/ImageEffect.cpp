#include "Engine/Effects/ImageEffect.h"

#include "Engine/Frame/Time.h"
#include "Engine/Graphics/DrawList.h"
#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"

#include <cmath>

COMPONENT(ImageEffect, Component, effectFactor, withChildren)
COMPONENT(ColourEffect, ImageEffect, mode)
COMPONENT(UIHSVEffect, ImageEffect, hueShift, saturation, value)
COMPONENT(ShineEffect, ImageEffect, width, brightness, slope, duration, loopDelay, loops, playOnStart, PlayFromStart)
COMPONENT(ShadowEffect, ImageEffect, effectColour, effectDistance)
COMPONENT(OutlineEffect, ImageEffect, effectColour, width)
COMPONENT(MirrorEffect, ImageEffect, horizontal, vertical)
COMPONENT(CutoutEffect, ImageEffect, spriteName)
COMPONENT(DissolveEffect, ImageEffect, edgeColour, edgeWidth, grainSize)

namespace {
// Those that reach the objects being drawn from further up.
std::vector<const ImageEffect*> spreading;

void DrawSilhouette(DrawList& list, Graphic& graphic, const Colour& colour, float alpha, Vector2 shift) {
    QuadEffect fill;
    fill.Fill(colour);
    list.SetEffect(&fill);
    list.SetShift(shift);
    graphic.OnDraw(list, alpha * colour.a);
    list.SetShift({});
    list.SetEffect(nullptr);
}

void SetArea(QuadEffect& effect, const SceneObject& object) { effect.SetArea(Graphic::PlaceOf(object), object.Rect()); }
}  // namespace

size_t ImageEffect::Enter(const SceneObject& object) {
    size_t before = spreading.size();
    for (auto* component : object.Components())
        if (auto* effect = component->AsEffect(); effect && effect->withChildren && effect->IsEnabled() && effect->IsVisible())
            spreading.push_back(effect);
    return before;
}

void ImageEffect::Leave(size_t before) { spreading.resize(before); }

void ImageEffect::Draw(DrawList& list, Graphic& graphic, float alpha) {
    List<const ImageEffect*, 8> effects(spreading.begin(), spreading.end());
    for (auto* component : graphic.Object().Components())
        if (auto* effect = component->AsEffect(); effect && !effect->withChildren && effect->IsEnabled() && effect->IsVisible())
            effects.push_back(effect);
    if (effects.empty())
        return graphic.OnDraw(list, alpha);

    QuadEffect change;
    for (auto* effect : effects) {
        effect->DrawBehind(list, graphic, alpha);
        effect->Change(change);
    }
    if (change != QuadEffect())
        list.SetEffect(&change);
    graphic.OnDraw(list, alpha);
    list.SetEffect(nullptr);
}

void ColourEffect::Change(QuadEffect& effect) const { effect.Grey(effectFactor); }

void UIHSVEffect::Change(QuadEffect& effect) const {
    effect.Shift(hueShift * effectFactor, std::lerp(1, saturation, effectFactor), std::lerp(1, value, effectFactor));
}

void ShineEffect::OnStarted() {
    if (playOnStart)
        Play();
}

void ShineEffect::Play(bool reset) {
    if (reset)
        effectFactor = 0;
    _isPlaying = true;
    _pause = 0;
}

void ShineEffect::Stop(bool reset) {
    _isPlaying = false;
    if (reset)
        effectFactor = 0;
}

void ShineEffect::OnUpdate() {
    if (!_isPlaying || (_pause -= Time::Delta()) > 0)
        return;
    effectFactor += Time::Delta() / std::max(duration, 0.01f);
    if (effectFactor < 1)
        return;
    _isPlaying = loops;
    _pause = loopDelay;
    effectFactor = loops ? 0 : 1;
}

void ShineEffect::Change(QuadEffect& effect) const {
    SetArea(effect, Object());
    float reach = width + std::abs(slope) / 2;  // all of the band begins and ends outside
    effect.shine[0] = std::lerp(-reach, 1 + reach, effectFactor);
    effect.shine[1] = width;
    effect.shine[2] = brightness;
    effect.shine[3] = slope;
}

void ShadowEffect::DrawBehind(DrawList& list, Graphic& graphic, float alpha) const {
    auto place = Graphic::PlaceOf(graphic.Object());
    DrawSilhouette(list, graphic, effectColour, alpha * effectFactor, place(effectDistance) - place.origin);
}

void OutlineEffect::DrawBehind(DrawList& list, Graphic& graphic, float alpha) const {
    constexpr float d = 0.7071f;  // along both axes
    auto place = Graphic::PlaceOf(graphic.Object());
    for (Vector2 way : {Vector2{1, 0}, {d, d}, {0, 1}, {-d, d}, {-1, 0}, {-d, -d}, {0, -1}, {d, -d}})
        DrawSilhouette(list, graphic, effectColour, alpha * effectFactor, place(way * width) - place.origin);
}

void MirrorEffect::Place(Placement& place, const Rect& area) const {
    if (horizontal) {
        place.origin += place.x * (area.min.x + area.max.x);
        place.x = -place.x;
    }
    if (vertical) {
        place.origin += place.y * (area.min.y + area.max.y);
        place.y = -place.y;
    }
}

void CutoutEffect::Change(QuadEffect& effect) const {
    auto* sprite = SpriteAtlas::Find(spriteName);
    if (!sprite)
        return;
    SetArea(effect, Object());
    auto &size = sprite->size, &corner = sprite->drawn.min;
    effect.cutout = sprite->texture;
    float place[] = {sprite->texels.min.x - corner.x, sprite->texels.max.y + corner.y, size.x, -size.y};
    float bounds[] = {corner.x / size.x, corner.y / size.y, sprite->drawn.max.x / size.x, sprite->drawn.max.y / size.y};
    std::copy_n(place, 4, effect.cutPlace);
    std::copy_n(bounds, 4, effect.cutBounds);
}

Tween DissolveEffect::AnimateDissolve(float duration) {
    SetInitialValues();
    return Tween::Value(
        Ref<DissolveEffect>(*this), [](DissolveEffect& effect) { return effect.effectFactor; },
        [](DissolveEffect& effect, float value) { effect.effectFactor = value; }, 1.0f, duration);
}

void DissolveEffect::Change(QuadEffect& effect) const {
    SetArea(effect, Object());
    effect.dissolve[0] = effectFactor;
    effect.dissolve[1] = std::max(edgeWidth, 0.001f);
    effect.dissolve[2] = 1 / std::max(grainSize, 0.05f);
    effect.edge[0] = edgeColour.r, effect.edge[1] = edgeColour.g, effect.edge[2] = edgeColour.b;
}
