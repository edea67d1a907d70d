#include "View/Level/Mechanics/Rope/RopePointCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"

COMPONENT(RopePointCardEffectView, BaseCardEffectView, state, TargetAlpha)

// Cards that ropes connect can only be played together. Until all of them are free, a dark veil lies over the cards. A frozen card gets no
// veil, because its ice already shows that it can't be played.
void RopePointCardEffectView::UpdateView() {
    auto& card = *CardEffect->MyCard;
    bool isTied = card.InTable() && !card.CanPlay() && !card.HasActiveEffect(CardEffectType::Freeze);
    float alpha = isTied ? TargetAlpha : 0;
    if (alpha == _shownAlpha)
        return;
    bool isFirstCall = _shownAlpha < 0;
    _shownAlpha = alpha;

    Tween::KillAll(*state);
    if (isFirstCall)
        state->SetAlpha(alpha);
    else
        TweenExtensions::DOSafeFade(state, alpha, 0.25f);
}
