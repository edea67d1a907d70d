#include "Engine/Text/FancyTitle.h"

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

#include <algorithm>

COMPONENT(FancyTitle, Component, bottomText, middleText, topText, bottomColor, middleColor, topPrimaryColor, topSecondaryColor,
          bottomTextEffect, middleTextEffect, topTextEffect, updateAlphaOnAnimation, text, term, OnAnimationCompleted)

namespace {
struct LayerPlace {
    float upperEdge;
    Vector3 scale;
};
struct RearLayers {
    LayerPlace bottom, middle;
};
constexpr size_t MaxLineCount = 3;
const RearLayers rearLayersByLineCount[MaxLineCount] = {
    {{-42.5f, {1.02f, 1.08f, 1}}, {-15, {1.01f, 1.08f, 1}}},
    {{-20.5f, {1.02f, 1.08f, 1}}, {-8, {1.01f, 1.08f, 1}}},
    {{-25, {1, 1, 1}}, {-10, {1, 1, 1}}},
};

// Moves the upper edge of an object, but not its lower edge.
void SetUpperEdge(SceneObject& object, float top) {
    float pivot = object.Pivot().y;
    float bottom = object.AnchoredPosition().y - object.SizeDelta().y * pivot;
    object.SetSizeDelta({object.SizeDelta().x, top - bottom});
    object.SetAnchoredPosition({object.AnchoredPosition().x, bottom + (top - bottom) * pivot});
}

void PlaceLayer(Label& layer, const LayerPlace& place) {
    SetUpperEdge(layer.Object(), place.upperEdge);
    layer.Object().SetLocalScale(place.scale);
}

// `backing` is the colour of a copy that each label draws behind its letters, a little lower and wider.
void SetColours(Label& layer, const Colour& letters, const Colour& backing) {
    layer.colour = letters.WithAlpha(layer.colour.a);  // keeps the alpha, because the title may be fading
    layer.backing = backing;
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

// A title shows its text in three layers. The two rear ones are a little lower and have a single colour, so the letters look thick.
void FancyTitle::UpdateAll() {
    ForEachLayer([&](Label& layer) {
        layer.term = term;
        layer.text = text;
    });
    if (!bottomText || !middleText || !topText)
        return;

    SetColours(*bottomText, bottomColor, bottomColor);
    SetColours(*middleText, middleColor, middleColor);
    SetColours(*topText, topPrimaryColor, topSecondaryColor);

    size_t lineCount = std::clamp<size_t>(bottomText->Layout().Lines().size(), 1, MaxLineCount);
    auto& rearLayers = rearLayersByLineCount[lineCount - 1];
    PlaceLayer(*bottomText, rearLayers.bottom);
    PlaceLayer(*middleText, rearLayers.middle);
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

// Lets the letters appear one after another, then calls the callback. Without an enabled effect on the top layer, calls it at once.
void FancyTitle::PlayAnimation(Callback<> callback) {
    _animationCallback = std::move(callback);
    for (auto& effect : {bottomTextEffect, middleTextEffect, topTextEffect})
        if (effect)
            effect->Play();
    if (updateAlphaOnAnimation)
        SetAlpha(0);  // hides layers without an effect until the end; letters that an effect moves ignore this alpha

    // The template connects the end of this effect with OnAnimationCompleted().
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
