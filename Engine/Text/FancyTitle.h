#pragma once

#include "Engine/Text/Label.h"
#include "Engine/Text/LetterEffect.h"

// The large title of a popup. It shows the same text in three layers. The rear layers are a little wider and lower.
class FancyTitle : public Component {
public:
    Ref<Label> bottomText, middleText, topText;
    Colour bottomColor, middleColor;
    Colour topPrimaryColor, topSecondaryColor;
    Ref<LetterEntry> bottomTextEffect, middleTextEffect, topTextEffect;
    bool updateAlphaOnAnimation = true;  // sets the alpha to 0 when the animation starts, and to 1 when it ends

    const std::string& Text() const { return text; }
    void SetText(std::string_view newText);  // overrides the term
    const std::string& Term() const { return term; }
    void SetTerm(std::string_view newTerm);

    // Animates the letters one by one, then calls the callback.
    void PlayAnimation(Callback<> callback = {});
    void Fade(float endValue, float duration, float delay = 0);
    void SetAlpha(float alpha);

private:
    void OnStarted() override { UpdateAll(); }
    void OnLayout() override;
    void OnAnimationCompleted();
    void UpdateAll();
    template <class F>
    void ForEachLayer(F call);

    std::string text, term;
    Callback<> _animationCallback;
};
