#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// Makes the effect that a record of a level file describes; none for a type that has no effect of its own.
struct CardEffectFactory {
    static BaseCardEffect* CreateEffect(const CardEffectSettings& settings, Card& card);
    static bool HasKind(CardEffectType type);
};
