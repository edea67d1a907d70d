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

// A card has hit the sheet of ice and breaks one of its layers. If several cards are still flying to the ice, the rules have already
// removed more layers, but the player sees only one break at each hit.
void IceAreaViewRenderer::BreakLayer() {
    int remainingLayers = std::max(Data->LayerCount, *_shownLayers - 1);
    bool breaksLastLayer = remainingLayers == 0 && *_shownLayers > 0;
    if (breaksLastLayer)
        Shatter();
    Show(remainingLayers);
}

// Shows how many layers of the ice are left: each broken layer is a crack, and without layers the ice disappears. Only changes are
// animated, not the first call.
void IceAreaViewRenderer::Show(int layers) {
    bool isFirstCall = !_shownLayers.has_value();
    int previousLayers = _shownLayers.value_or(0);
    if (!isFirstCall && layers == previousLayers)
        return;
    _shownLayers = layers;

    bool isVisible = layers > 0;
    bool wasVisible = previousLayers > 0;
    if (isFirstCall) {
        Object().SetLocalScale(isVisible ? 1 : 0);
    } else if (isVisible != wasVisible) {
        Tween::KillAll(Object());
        Tween::Scale(Object(), isVisible ? 1 : 0, isVisible ? 0.25f : 0.1f);
    }

    int brokenLayers = Data->SettingsInfo.LayerCount - layers;
    ShowCracks(brokenLayers, /*isAnimated=*/!isFirstCall);
}

void IceAreaViewRenderer::ShowCracks(int crackCount, bool isAnimated) {
    for (int i = 0; i < static_cast<int>(cracks.size()); ++i) {
        auto& crack = cracks[static_cast<size_t>(i)];
        bool isVisible = i < crackCount;
        if (isVisible == crack->Object().IsActiveSelf())
            continue;

        crack->Object().SetActive(isVisible);
        Tween::KillAll(*crack);
        crack->fillAmount = isAnimated ? 0 : 1;
        if (isVisible && isAnimated)
            TweenExtensions::DoFill(crack, 1, 0.3f);
    }
}

void IceAreaViewRenderer::Shatter() {
    auto effect = SceneObject::FromTemplate(vfxDestroy, ViewController->popHolder);
    effect->SetPosition(Object().Position());
    effect->SetRotation(Object().Rotation());
}
