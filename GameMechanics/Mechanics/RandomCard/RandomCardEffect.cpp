#include "GameMechanics/Mechanics/RandomCard/RandomCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"

CARD_EFFECT(RandomEffect, RandomCardEffect)
