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
    List<BaseCardEffect*, 2> _before;
};
