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
    int left = std::max(Data->LayerCount, *_layers - 1);
    if (left == 0 && *_layers > 0)
        Shatter();
    Show(left);
}

void IceAreaViewRenderer::Show(int layers) {
    auto before = std::exchange(_layers, layers);
    if (layers == before)
        return;
    bool isThere = layers > 0;
    if (!before) {
        Object().SetLocalScale(isThere ? 1 : 0);
    } else if (isThere != (*before > 0)) {
        Tween::KillAll(Object());
        Tween::Scale(Object(), isThere ? 1 : 0, isThere ? 0.25f : 0.1f);
    }
    int broken = Data->SettingsInfo.LayerCount - layers;
    for (int i = 0; i < static_cast<int>(cracks.size()); ++i) {
        auto& crack = cracks[static_cast<size_t>(i)];
        bool isSeen = i < broken;
        if (crack->Object().IsActiveSelf() == isSeen)
            continue;
        crack->Object().SetActive(isSeen);
        Tween::KillAll(*crack);
        crack->fillAmount = before ? 0 : 1;
        if (before && isSeen)
            TweenExtensions::DoFill(crack, 1, 0.3f);
    }
}

void IceAreaViewRenderer::Shatter() {
    auto effect = SceneObject::FromTemplate(vfxDestroy, ViewController->popHolder);
    effect->SetPosition(Object().Position());
    effect->SetRotation(Object().Rotation());
}
