#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Level/Cards/CardViewRenderer.h"

// View of a fan. It has no back side, because it blows as soon as nothing lies on it.
class FanCardViewRenderer : public CardViewRenderer {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<AtlasImage> fan, waves;

    void Initialize() override;
    void UpdateAlpha(float alpha) override { canvasGroup->alpha = alpha; }
    void DoAlphaAnimation(float endValue, float duration, float initialValue, float delay) override;

    void StartAnimation();  // spins the blades; the card grows and fades out
    void StopAnimation();  // resets everything that the animation has changed

private:
    static constexpr float SpinDelay = 0.35f, SpinTime = 1.2f;

    Routine PlayLoop();

    RunningRoutine _sound;
};
