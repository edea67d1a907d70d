#include "GameMechanics/CardEffects/CardEffectFactory.h"

#include "GameMechanics/CardEffects/CardDealerEffect.h"
#include "GameMechanics/CardEffects/FreezeCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

namespace {
template <class T>
BaseCardEffect* Make(const CardEffectSettings& settings, Card& card) {
    return &card.Controller.Make<T>(settings, card);
}

// A new effect is one line here.
struct EffectKind {
    CardEffectType type;
    BaseCardEffect* (*make)(const CardEffectSettings& settings, Card& card);
};
constexpr EffectKind effects[] = {
    {CardEffectType::Freeze, &Make<FreezeCardEffect>},
    {CardEffectType::CardDealer, &Make<CardDealerEffect>},
};
}  // namespace

bool CardEffectFactory::HasKind(CardEffectType type) {
    return std::any_of(std::begin(effects), std::end(effects), [&](auto& effect) { return effect.type == type; });
}

BaseCardEffect* CardEffectFactory::CreateEffect(const CardEffectSettings& settings, Card& card) {
    for (auto& effect : effects)
        if (effect.type == settings.EffectType)
            return effect.make(settings, card);
    return nullptr;
}
