#include "View/Level/CollectingViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(CollectingViewRenderer, TableViewRenderer)

void CollectingViewRenderer::UpdateView() {
    constexpr float TimeToEmpty = 0.4f;
    Look now{Data->Amount(), Data->InTable()};
    auto before = std::exchange(_look, now);
    if (!before || before->amount != now.amount)
        ShowAmount(now.amount, before ? TimeToEmpty : 0);
    if (!before)
        Object().SetLocalScale(now.isShown ? 1 : 0);
    else if (now.isShown && !before->isShown)
        PopIn();
    else if (before->isShown && !now.isShown)
        Tween::Scale(Object(), 0, 0.2f);
}

void CollectingViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    Object().SetLocalScale(0);
}

void CollectingViewRenderer::OnFinishedOpening() {
    if (Data->InTable())
        PopIn();
}

std::optional<Rect> CollectingViewRenderer::SeenRect() const {
    auto centre = Data->GetPosition().Flat(), half = Object().Size() * 0.5f;
    return Rect{centre - half, centre + half};
}

void CollectingViewRenderer::PopIn() {
    Tween::KillAll(Object());
    TweenExtensions::DOFullScale(Object(), {1.1f, 1.1f, 1}, 0.2f, 0.1f);
}

void CollectingViewRenderer::OnFill() { ShowAmount(++_look->amount, 0.4f); }

Routine CollectingViewRenderer::OnFull() {
    if (!std::exchange(_look->isShown, false))
        co_return;
    co_await Tween::Scale(Object(), 1.1f, 0.2f);
    if (!_look->isShown)
        co_await Tween::Scale(Object(), 0, 0.2f);
}

void CollectingViewRenderer::Shake(Ref<SceneObject> part, float duration, float degrees, float stray) {
    _shaking.Complete();
    _tilting.Complete();
    _shaking = Tween::ShakePosition(part, {1, 1, 0}, duration, {.stray = stray});
    _tilting = Tween::ShakeRotation(part, {0, 0, degrees}, duration, {.stray = stray});
}
