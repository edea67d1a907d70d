#include "View/Level/Effects/HiddenEffectView.h"

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(HiddenEffectView, BaseCardEffectView)

// The card is out of reach, for example on the hidden part of a belt. It gets pale if the player could play it otherwise. If another card
// covers it, or ice or something else on it blocks it, it keeps its usual look.
void HiddenEffectView::UpdateView() {
    auto& effect = *CardEffect;
    effect.CheckForBlockingAction = false;  // this effect blocks the card, too: let HasBlockingEffects() ask only the others
    bool isPale = effect.IsActive() && effect.MyCard->IsOpen() && !effect.MyCard->HasBlockingEffects();
    effect.CheckForBlockingAction = true;

    float alpha = isPale ? 0.75f : 1;
    float previousAlpha = _alpha;
    _alpha = alpha;
    bool isFirstCall = previousAlpha < 0;  // then don't animate
    if (alpha == previousAlpha || (isFirstCall && !isPale))
        return;

    auto cardPicture = CardViewRenderer->SquashTarget();  // contains everything that is drawn of the card
    auto group = cardPicture->GetOrAdd<CanvasGroup>();
    if (isFirstCall)
        group->alpha = alpha;
    else
        TweenExtensions::DoGroupFade(group, alpha, 0.3f);
}
