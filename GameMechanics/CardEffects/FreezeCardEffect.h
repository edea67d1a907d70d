#pragma once

#include "GameMechanics/CardEffects/CoverCardEffect.h"

// Ice: breaks on exactly those waste cards that the card itself could be played onto.
class FreezeCardEffect final : public CoverCardEffect {
public:
    using CoverCardEffect::CoverCardEffect;
    bool CanPlayOnCard(Card& card) override;
};
