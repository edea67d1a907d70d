#pragma once

#include "Engine/Text/Label.h"
#include "Engine/Text/LetterEffect.h"

// The large title of a popup: the same text three times on top of each other, wider and lower towards the back.
class FancyTitle : public Component {
public:
    Ref<Label> bottomText, middleText, topText;
    Colour bottomColor, middleColor;
    Colour topPrimaryColor, topSecondaryColor;
    Ref<LetterEntry> bottomTextEffect, middleTextEffect, topTextEffect;
    bool updateAlphaOnAnimation = true;  // hidden until the letters come in

    const std::string& Text() const { return text; }
    void SetText(std::string_view newText);  // goes before the term
    const std::string& Term() const { return term; }
    void SetTerm(std::string_view newTerm);

    // The letters come in one by one; then the callback is told.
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
