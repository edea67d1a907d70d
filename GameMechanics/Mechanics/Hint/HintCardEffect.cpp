#include "GameMechanics/Mechanics/Hint/HintCardEffect.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/SolitaireEngine.h"

HintCardEffect& HintCardEffect::CreateDefault(Card& card) {
    auto& settings = card.Controller.Make<CardEffectSettings>(CardEffectSettings::CreateDefaultSettings(CardEffectType::Hint));
    return card.Controller.Make<HintCardEffect>(settings, card);
}
