#include "View/Level/CollectingViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(CollectingViewRenderer, TableViewRenderer)

// Shows how many items the element has collected, for example letters or fruit. The element shrinks away when it has left the table, and
// pops in again if an undo brings it back.
void CollectingViewRenderer::UpdateView() {
    State now{Data->Amount(), Data->InTable()};
    auto previous = _shownState;
    _shownState = now;

    if (!previous) {  // the first call: no animation
        ShowAmount(now.amount, 0);
        Object().SetLocalScale(now.isShown ? 1 : 0);
        return;
    }

    if (now.amount != previous->amount)
        ShowAmount(now.amount, 0.4f);
    if (now.isShown && !previous->isShown)
        PopIn();
    else if (!now.isShown && previous->isShown)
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

std::optional<Rect> CollectingViewRenderer::VisibleRect() const {
    auto centre = Data->GetPosition().Flat();
    auto halfSize = Object().Size() * 0.5f;
    return Rect{centre - halfSize, centre + halfSize};
}

void CollectingViewRenderer::PopIn() {
    Tween::KillAll(Object());
    TweenExtensions::DOFullScale(Object(), {1.1f, 1.1f, 1}, 0.2f, 0.1f);
}

void CollectingViewRenderer::OnFill() {
    ++_shownState->amount;
    ShowAmount(_shownState->amount, 0.4f);
}

// The last item has arrived, so the element disappears.
Routine CollectingViewRenderer::OnFull() {
    if (!_shownState->isShown)
        co_return;
    _shownState->isShown = false;

    co_await Tween::Scale(Object(), 1.1f, 0.2f);
    if (!_shownState->isShown)  // an undo may have shown the element again
        co_await Tween::Scale(Object(), 0, 0.2f);
}

void CollectingViewRenderer::Shake(Ref<SceneObject> part, float duration, float degrees, float randomness) {
    _shaking.Complete();
    _tilting.Complete();
    _shaking = Tween::ShakePosition(part, {1, 1, 0}, duration, {.randomness = randomness});
    _tilting = Tween::ShakeRotation(part, {0, 0, degrees}, duration, {.randomness = randomness});
}
