#include "View/Level/Effects/HiddenEffectView.h"

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(HiddenEffectView, BaseCardEffectView)

void HiddenEffectView::UpdateView() {
    auto& effect = *CardEffect;
    effect.CheckForBlockingAction = false;  // so that HasBlockingEffects() only asks the card's other effects
    bool isPale = effect.IsActive() && effect.MyCard->IsOpen() && !effect.MyCard->HasBlockingEffects();
    effect.CheckForBlockingAction = true;

    float alpha = isPale ? 0.75f : 1;
    float previousAlpha = _alpha;
    _alpha = alpha;
    bool isFirstCall = previousAlpha < 0;
    if (alpha == previousAlpha || (isFirstCall && !isPale))
        return;

    auto group = CardViewRenderer->SquashTarget()->GetOrAdd<CanvasGroup>();
    if (isFirstCall)
        group->alpha = alpha;
    else
        TweenExtensions::DoGroupFade(group, alpha, 0.3f);
}
