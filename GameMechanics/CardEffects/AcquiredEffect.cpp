#include "GameMechanics/CardEffects/AcquiredEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"

// Copies the settings for each effect, because effects write into them.
AcquiredEffect::AcquiredEffect(Card& card, const CardEffectSettings& settings)
    : MyCard(card),
      OldEffect(card.GetEffect(settings.EffectType)),
      NewEffect(CardEffectFactory::CreateEffect(card.Controller.Make<CardEffectSettings>(settings), card)) {
    if (OldEffect)
        _place = card.RemoveEffect(settings.EffectType);
    card.AddEffect(NewEffect);
}

// Finds the effect by its type, because its index may have changed: other effects that the same move has added may be gone already.
void AcquiredEffect::Undo() const {
    NewEffect->Deactivate();
    MyCard.RemoveEffect(NewEffect->EffectType());
    if (OldEffect)
        MyCard.AddEffect(OldEffect, _place);
}
