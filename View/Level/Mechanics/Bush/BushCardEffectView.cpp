#include "View/Level/Mechanics/Bush/BushCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"

COMPONENT(BushCardEffectView, BaseCardEffectView)

// The leaves appear shortly before the card lands.
void BushCardEffectView::OnStartFlyIn(float duration, float delay) {
    Object().SetLocalScale(0);
    Tween::Scale(Object(), 1, 0.1f).Delay((duration + delay) * 0.75f);
}
