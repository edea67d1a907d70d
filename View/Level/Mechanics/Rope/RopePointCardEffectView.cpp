#include "View/Level/Mechanics/Rope/RopePointCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"

COMPONENT(RopePointCardEffectView, BaseCardEffectView, state, TargetAlpha)

void RopePointCardEffectView::UpdateView() {
    auto& card = *CardEffect->MyCard;
    bool isHeld = card.InTable() && !card.CanPlay() && !card.HasActiveEffect(CardEffectType::Freeze);
    float alpha = isHeld ? TargetAlpha : 0, before = std::exchange(_shown, alpha);
    if (alpha == before)
        return;
    Tween::KillAll(*state);
    if (before < 0)
        state->SetAlpha(alpha);
    else
        TweenExtensions::DOSafeFade(state, alpha, 0.25f);
}
