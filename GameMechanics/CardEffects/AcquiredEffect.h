#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// An effect that a card gets during play, with its undo. It replaces an effect of the same type that the card already had.
class AcquiredEffect {
public:
    AcquiredEffect(Card& card, const CardEffectSettings& settings);
    void Undo() const;

    Card& MyCard;
    BaseCardEffect* OldEffect;  // null if the card had no such effect
    BaseCardEffect* NewEffect;

private:
    size_t _place = 0;  // index of the old effect among the card's effects
};
