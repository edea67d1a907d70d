#include "View/Level/Mechanics/Fan/FanCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(FanCardViewRenderer, CardViewRenderer, canvasGroup, fan, waves)

void FanCardViewRenderer::Initialize() {
    waves->Object().SetActive(false);
    PopulateEffects();
}

// The fan grows, its blades spin, and it fades out before they stop.
void FanCardViewRenderer::StartAnimation() {
    Tween::KillAll(fan->Object());
    AudioManager::Instance().PlaySfx("Level/fan_appear_start");
    Tween::LocalRotate(fan->Object(), {0, 0, 1440}, SpinTime, RotateMode::AddLocal).Delay(SpinDelay);
    Tween::Scale(Object(), Object().LocalScale() * 1.5f, 0.45f).OnComplete({*this, [this] { waves->Object().SetActive(true); }});
    DoAlphaAnimation(/*endValue=*/0, /*duration=*/0.2f, /*initialValue=*/-1, /*delay=*/0.75f);  // -1: from the current alpha
    _sound = StartRoutine(PlayLoop());
}

void FanCardViewRenderer::DoAlphaAnimation(float endValue, float duration, float initialValue, float delay) {
    Tween::KillAll(*canvasGroup);
    if (initialValue >= 0)
        canvasGroup->alpha = initialValue;
    TweenExtensions::DoGroupFade(canvasGroup, endValue, duration).Delay(delay);
}

// Plays the sound while the blades turn. If the sound is shorter than that, plays it twice.
Routine FanCardViewRenderer::PlayLoop() {
    auto clip = AudioManager::Instance().LoadSfx("Level/fan_card_loop");
    co_await Seconds(SpinDelay);
    AudioManager::Instance().PlaySfxClip(clip);
    if (!clip || clip->Length() >= SpinTime)
        co_return;
    co_await Seconds(clip->Length());
    AudioManager::Instance().PlaySfxClip(clip);
}

// For an undo: shows the fan as it was before StartAnimation().
void FanCardViewRenderer::StopAnimation() {
    _sound.Stop();
    Tween::KillAll(fan->Object());
    Tween::KillAll(Object());
    Tween::KillAll(*canvasGroup);
    fan->Object().SetLocalRotation({});
    canvasGroup->alpha = 1;
    waves->Object().SetActive(false);
    Object().SetActive(true);
}
