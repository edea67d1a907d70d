#include "Engine/Text/FancyTitle.h"

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

#include <algorithm>

COMPONENT(FancyTitle, Component, bottomText, middleText, topText, bottomColor, middleColor, topPrimaryColor, topSecondaryColor,
          bottomTextEffect, middleTextEffect, topTextEffect, updateAlphaOnAnimation, text, term, OnAnimationCompleted)

namespace {
// Places and scales of the two rear layers, for titles with one, two and three lines.
struct LayerOffsets {
    float bottomTop, middleTop;
    Vector3 middleScale, bottomScale;
};
constexpr size_t LineCounts = 3;
const LayerOffsets offsets[LineCounts] = {
    {-42.5f, -15, {1.01f, 1.08f, 1}, {1.02f, 1.08f, 1}},
    {-20.5f, -8, {1.01f, 1.08f, 1}, {1.02f, 1.08f, 1}},
    {-25, -10, {1, 1, 1}, {1, 1, 1}},
};

// Moves the upper edge of an object, but not its lower edge.
void SetTopOffset(SceneObject& object, float top) {
    float pivot = object.Pivot().y;
    float bottom = object.AnchoredPosition().y - object.SizeDelta().y * pivot;
    object.SetSizeDelta({object.SizeDelta().x, top - bottom});
    object.SetAnchoredPosition({object.AnchoredPosition().x, bottom + (top - bottom) * pivot});
}
}  // namespace

template <class F>
void FancyTitle::ForEachLayer(F call) {
    for (auto& layer : {bottomText, middleText, topText})
        if (layer)
            call(*layer);
}

void FancyTitle::SetText(std::string_view newText) {
    text = newText;
    UpdateAll();
}

void FancyTitle::SetTerm(std::string_view newTerm) {
    term = newTerm;
    UpdateAll();
}

void FancyTitle::UpdateAll() {
    ForEachLayer([&](Label& layer) {
        layer.term = term;
        layer.text = text;
    });
    if (!bottomText || !middleText || !topText)
        return;

    bottomText->colour = bottomColor.WithAlpha(bottomText->colour.a);
    bottomText->backing = bottomColor;
    middleText->colour = middleColor.WithAlpha(middleText->colour.a);
    middleText->backing = middleColor;
    topText->colour = topPrimaryColor.WithAlpha(topText->colour.a);
    topText->backing = topSecondaryColor;

    size_t lineCount = std::clamp<size_t>(bottomText->Layout().Lines().size(), 1, LineCounts);
    auto& offset = offsets[lineCount - 1];
    SetTopOffset(bottomText->Object(), offset.bottomTop);
    SetTopOffset(middleText->Object(), offset.middleTop);
    bottomText->Object().SetLocalScale(offset.bottomScale);
    middleText->Object().SetLocalScale(offset.middleScale);
}

// Uses the font size of the bottom layer for the other layers, because the text of the bottom layer may have shrunk to fit.
void FancyTitle::OnLayout() {
    if (!bottomText || !middleText || !topText)
        return;

    float size = bottomText->Layout().FontSize();
    for (auto& layer : {middleText, topText}) {
        layer->size = size;
        layer->smallestSize = size;
    }
}

void FancyTitle::PlayAnimation(Callback<> callback) {
    _animationCallback = std::move(callback);
    for (auto& effect : {bottomTextEffect, middleTextEffect, topTextEffect})
        if (effect)
            effect->Play();
    if (updateAlphaOnAnimation)
        SetAlpha(0);

    bool isEndReported = topTextEffect && topTextEffect->IsEnabled();
    if (!isEndReported)
        OnAnimationCompleted();
}

void FancyTitle::OnAnimationCompleted() {
    if (updateAlphaOnAnimation)
        SetAlpha(1);
    auto callback = std::exchange(_animationCallback, {});
    callback();
}

void FancyTitle::Fade(float endValue, float duration, float delay) {
    ForEachLayer([&](Label& layer) { TweenExtensions::DOSafeFade(layer, endValue, duration).Delay(delay); });
}

void FancyTitle::SetAlpha(float alpha) {
    ForEachLayer([&](Label& layer) { layer.SetAlpha(alpha); });
}
