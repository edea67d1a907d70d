#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Level/Cards/CardViewRenderer.h"

// A table fan. It has no back: it blows as soon as it lies free.
class FanCardViewRenderer : public CardViewRenderer {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<AtlasImage> fan, waves;

    void Initialize() override;
    void UpdateAlpha(float alpha) override { canvasGroup->alpha = alpha; }
    void DoAlphaAnimation(float endValue, float duration, float initialValue, float delay) override;

    void StartAnimation();  // spins, grows and fades
    void StopAnimation();   // as if it had never blown

private:
    static constexpr float SpinDelay = 0.35f, SpinTime = 1.2f;

    Routine PlayLoop();

    RunningRoutine _sound;
};
