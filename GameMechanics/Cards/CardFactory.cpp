#include "GameMechanics/Cards/CardFactory.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/KindTable.h"

static constinit KindTable<CardType, CardFactory::Kind> kinds;

bool CardFactory::Add(CardType type, Kind kind) { return kinds.Add(type, kind); }
const CardFactory::Kind* CardFactory::Find(CardType type) { return kinds.Find(type); }

// Creates a card with all its effects. Returns null if this version of the game doesn't know the type.
Card* CardFactory::CreateCardByType(CardSettingsInfo& settings, SolitaireEngine& engine) {
    auto* kind = Find(settings.CardType);
    auto* card = kind ? kind->make(engine, settings) : nullptr;
    if (!card)
        return nullptr;

    for (auto& effect : settings.EffectsList)
        card->AddEffect(CardEffectFactory::CreateEffect(effect, *card));
    return card;
}
