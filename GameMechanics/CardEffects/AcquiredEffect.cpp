#include "GameMechanics/CardEffects/AcquiredEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"

// Each has a record of its own: effects write into theirs.
AcquiredEffect::AcquiredEffect(Card& card, const CardEffectSettings& settings)
    : MyCard(card),
      OldEffect(card.GetEffect(settings.EffectType)),
      NewEffect(CardEffectFactory::CreateEffect(card.Controller.Make<CardEffectSettings>(settings), card)) {
    if (OldEffect)
        _place = card.RemoveEffect(settings.EffectType);
    card.AddEffect(NewEffect);
}

// Others that the card got with the same move may have gone before, or still be there.
void AcquiredEffect::TakeBack() const {
    NewEffect->Deactivate();
    MyCard.RemoveEffect(NewEffect->EffectType());
    if (OldEffect)
        MyCard.AddEffect(OldEffect, _place);
}
