#include "GameMechanics/Cards/CardFactory.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/WildCard.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

namespace {
template <class T>
Card* Make(SolitaireEngine& engine, CardSettingsInfo& settings) {
    return &engine.Make<T>(engine, settings);
}

// A new kind of card is one line here.
struct CardKind {
    CardType type;
    Card* (*make)(SolitaireEngine& engine, CardSettingsInfo& settings);
};
constexpr CardKind cards[] = {
    {CardType::Regular, &Make<RegularCard>},
    {CardType::Wildcard, &Make<WildCard>},
};
}  // namespace

bool CardFactory::HasKind(CardType type) {
    return std::any_of(std::begin(cards), std::end(cards), [&](auto& kind) { return kind.type == type; });
}

Card* CardFactory::CreateCardByType(CardSettingsInfo& settings, SolitaireEngine& engine) {
    for (auto& kind : cards) {
        if (kind.type != settings.CardType)
            continue;
        auto* card = kind.make(engine, settings);
        for (auto& effect : settings.EffectsList)
            card->AddEffect(CardEffectFactory::CreateEffect(effect, *card));
        return card;
    }
    return nullptr;
}
