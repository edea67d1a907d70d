#include "GameMechanics/CardEffects/AcquiredEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"

// Each has a record of its own: effects write into theirs.
AcquiredEffect::AcquiredEffect(Card& card, const CardEffectSettings& settings)
    : MyCard(card),
      OldEffect(card.GetEffect(settings.EffectType)),
      NewEffect(CardEffectFactory::CreateEffect(card.Controller.Make<CardEffectSettings>(settings), card)),
      _before(card.GetEffects()) {
    if (OldEffect)
        card.RemoveEffect(settings.EffectType);
    card.AddEffect(NewEffect);
}

void AcquiredEffect::TakeBack() const {
    NewEffect->Deactivate();
    MyCard.TakeBackEffects(_before);
}
