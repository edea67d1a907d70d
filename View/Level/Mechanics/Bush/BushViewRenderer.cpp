#include "View/Level/Mechanics/Bush/BushViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(BushViewRenderer, TableViewRenderer)

void BushViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    Object().SetLocalScale(0);
}

void BushViewRenderer::FlyIn(float) { Tween::Scale(Object(), *_isShown ? 1 : 0, 0.8f); }

void BushViewRenderer::UpdateView() {
    bool isShown = Data->InTable();
    if (isShown == _isShown)
        return;
    bool isFirstCall = !_isShown;
    _isShown = isShown;

    Tween::KillAll(Object());
    if (isFirstCall) {
        Object().SetLocalScale(isShown ? 1 : 0);
        return;
    }
    if (!isShown)
        AudioManager::Instance().PlaySfx("Level/bush_done");
    Tween::Scale(Object(), isShown ? 1 : 0, isShown ? 0.25f : 0.3f);
}

void BushViewRenderer::Shake() {
    if (!*_isShown)
        return;
    Tween::KillAll(Object());
    Object().SetLocalScale(1);
    Tween::ShakeScale(Object(), {0.05f, 0.05f, 0.05f}, 0.2f, {}).OnComplete({*this, &BushViewRenderer::UpdateView});
}
