#include "View/Level/Mechanics/IceArea/IceAreaViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/LevelViewController.h"

#include <algorithm>

COMPONENT(IceAreaViewRenderer, TableViewRenderer, cracks, vfxDestroy)

void IceAreaViewRenderer::Initialize() { Object().SetSize(Data->SettingsInfo.Size); }

void IceAreaViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    Object().SetLocalScale(0);
}

void IceAreaViewRenderer::FlyIn(float) { Tween::Scale(Object(), 1, 0.8f).Delay(0.5f); }

void IceAreaViewRenderer::UpdateView() { Show(Data->InTable() ? Data->LayerCount : 0); }

// Breaks only one layer for each hit. If several cards are still flying to the ice, the rules have already removed more layers.
void IceAreaViewRenderer::BreakLayer() {
    int remainingLayers = std::max(Data->LayerCount, *_layers - 1);
    bool breaksLastLayer = remainingLayers == 0 && *_layers > 0;
    if (breaksLastLayer)
        Shatter();
    Show(remainingLayers);
}

void IceAreaViewRenderer::Show(int layers) {
    if (layers == _layers)
        return;
    bool isFirstCall = !_layers;
    bool wasVisible = _layers > 0;
    bool isVisible = layers > 0;
    _layers = layers;

    if (isFirstCall) {
        Object().SetLocalScale(isVisible ? 1 : 0);
    } else if (isVisible != wasVisible) {
        Tween::KillAll(Object());
        Tween::Scale(Object(), isVisible ? 1 : 0, isVisible ? 0.25f : 0.1f);
    }

    int brokenLayers = Data->SettingsInfo.LayerCount - layers;
    for (int i = 0; i < static_cast<int>(cracks.size()); ++i) {
        auto& crack = cracks[static_cast<size_t>(i)];
        bool isCrackVisible = i < brokenLayers;
        if (isCrackVisible == crack->Object().IsActiveSelf())
            continue;

        crack->Object().SetActive(isCrackVisible);
        Tween::KillAll(*crack);
        crack->fillAmount = isFirstCall ? 1 : 0;
        if (isCrackVisible && !isFirstCall)
            TweenExtensions::DoFill(crack, 1, 0.3f);
    }
}

void IceAreaViewRenderer::Shatter() {
    auto effect = SceneObject::FromTemplate(vfxDestroy, ViewController->popHolder);
    effect->SetPosition(Object().Position());
    effect->SetRotation(Object().Rotation());
}
