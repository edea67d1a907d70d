#include "View/Level/Mechanics/Fan/FanCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(FanCardViewRenderer, CardViewRenderer, canvasGroup, fan, waves)

void FanCardViewRenderer::Initialize() {
    waves->Object().SetActive(false);
    PopulateEffects();
}

void FanCardViewRenderer::StartAnimation() {
    Tween::KillAll(fan->Object());
    AudioManager::Instance().PlaySfx("Level/fan_appear_start");
    waves->Object().SetActive(true);
    Tween::LocalRotate(fan->Object(), {0, 0, -2160}, 1.5f, RotateMode::AddLocal).Ease(Ease::InOutQuad);
    Tween::Scale(Object(), 1.5f, 0.45f).Ease(Ease::OutBack);
    Tween::Value(
        canvasGroup, [](CanvasGroup& group) { return group.alpha; }, [](CanvasGroup& group, float alpha) { group.alpha = alpha; }, 0.0f,
        0.4f)
        .Delay(0.75f);
    StartRoutine(PlayLoop());
}

Routine FanCardViewRenderer::PlayLoop() {
    co_await Seconds(0.3);
    AudioManager::Instance().PlaySfx("Level/fan_card_loop");
}

void FanCardViewRenderer::StopAnimation() {
    Tween::KillAll(fan->Object());
    Tween::KillAll(Object());
    Tween::KillAll(*canvasGroup);
    fan->Object().SetLocalRotation({});
    canvasGroup->alpha = 1;
    waves->Object().SetActive(false);
    Object().SetActive(true);
}
