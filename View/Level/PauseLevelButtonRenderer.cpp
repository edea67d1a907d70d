#include "View/Level/PauseLevelButtonRenderer.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(PauseLevelButtonRenderer, Component, offTransform, OnClick)

void PauseLevelButtonRenderer::Initialize(std::function<bool()> isOn, std::function<void(bool)> changeValue) {
    _isOnDelegate = std::move(isOn);
    _changeValueDelegate = std::move(changeValue);
    _shownPosition = Object().LocalPosition();
    offTransform->SetActive(!_isOnDelegate());
}

// Slides this switch of the pause menu in from the left, a little too far, and then back to its place.
void PauseLevelButtonRenderer::StartShowAnimation(float delay) {
    Tween::KillAll(Object());
    Object().SetLocalScale(1);
    Object().SetLocalPosition(_shownPosition - Vector3{World::Get().ScreenSize().x / 2, 0, 0});

    auto slide = Tween::Sequence();
    slide.Append(Tween::LocalMove(Object(), _shownPosition + Vector3{10, 0, 0}, 0.4f).Delay(delay));
    slide.Append(Tween::LocalMove(Object(), _shownPosition, 0.1f));
}

Tween PauseLevelButtonRenderer::HideAnimation() {
    Tween::KillAll(Object());
    return Tween::LocalMove(Object(), _shownPosition - Vector3{World::Get().ScreenSize().x, 0, 0}, 0.2f);
}

void PauseLevelButtonRenderer::OnClick() {
    _changeValueDelegate(!_isOnDelegate());
    offTransform->SetActive(!_isOnDelegate());
}
