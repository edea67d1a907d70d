#include "View/Level/Effects/HiddenEffectView.h"

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(HiddenEffectView, BaseCardEffectView)

void HiddenEffectView::UpdateView() {
    auto& effect = *CardEffect;
    effect.CheckForBlockingAction = false;
    bool isPale = effect.IsActive() && effect.MyCard->IsOpen() && !effect.MyCard->HasBlockingEffects();
    effect.CheckForBlockingAction = true;

    float alpha = isPale ? 0.75f : 1, before = std::exchange(_alpha, alpha);
    if (alpha == before || (before < 0 && alpha == 1))
        return;
    auto group = CardViewRenderer->SquashTarget()->GetOrAdd<CanvasGroup>();
    if (before < 0)
        group->alpha = alpha;
    else
        TweenExtensions::DoGroupFade(group, alpha, 0.3f);
}
