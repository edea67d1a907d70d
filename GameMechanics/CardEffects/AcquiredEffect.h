#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// An effect that a card got during play. An old one of its type has made room for it.
class AcquiredEffect {
public:
    AcquiredEffect(Card& card, const CardEffectSettings& settings);
    void TakeBack() const;

    Card& MyCard;
    BaseCardEffect* OldEffect;  // none when the card had no such effect
    BaseCardEffect* NewEffect;

private:
    size_t _place = 0;  // of the old one among the card's effects
};
