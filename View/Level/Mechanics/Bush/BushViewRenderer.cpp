#include "View/Level/Mechanics/Bush/BushViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(BushViewRenderer, TableViewRenderer)

void BushViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    Object().SetLocalScale(0);
}

void BushViewRenderer::FlyIn(float) { Tween::Scale(Object(), *_wasOnTable ? 1 : 0, 0.8f); }

// The bush shrinks away when it leaves the table, and grows again if that is undone. The first call isn't animated.
void BushViewRenderer::UpdateView() {
    bool isOnTable = Data->InTable();
    bool isFirstCall = !_wasOnTable.has_value();
    if (!isFirstCall && isOnTable == *_wasOnTable)
        return;
    _wasOnTable = isOnTable;

    Tween::KillAll(Object());
    float scale = isOnTable ? 1 : 0;
    if (isFirstCall) {
        Object().SetLocalScale(scale);
        return;
    }

    if (!isOnTable)
        AudioManager::Instance().PlaySfx("Level/bush_done");
    Tween::Scale(Object(), scale, isOnTable ? 0.25f : 0.3f);
}

// Shakes the bush because a card on it was played. Afterwards the bush disappears if that was its last card.
void BushViewRenderer::Shake() {
    if (!*_wasOnTable)
        return;
    Tween::KillAll(Object());
    Object().SetLocalScale(1);
    Tween::ShakeScale(Object(), {0.05f, 0.05f, 0.05f}, 0.2f, {}).OnComplete({*this, &BushViewRenderer::UpdateView});
}
