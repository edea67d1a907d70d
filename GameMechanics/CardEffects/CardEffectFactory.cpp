#include "GameMechanics/CardEffects/CardEffectFactory.h"

#include "GameMechanics/KindTable.h"

static constinit KindTable<CardEffectType, CardEffectFactory::Kind> kinds;

bool CardEffectFactory::Add(CardEffectType type, Kind kind) { return kinds.Add(type, kind); }
const CardEffectFactory::Kind* CardEffectFactory::Find(CardEffectType type) { return kinds.Find(type); }

BaseCardEffect* CardEffectFactory::CreateEffect(CardEffectSettings& settings, Card& card) {
    auto* kind = Find(settings.EffectType);
    return kind ? kind->make(settings, card) : nullptr;
}
