#include "GameMechanics/Mechanics/RandomCard/RandomCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardEffectType.h"

CARD_EFFECT(RandomEffect, RandomCardEffect)
