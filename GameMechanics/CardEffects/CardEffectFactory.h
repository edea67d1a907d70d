#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"

// Creates the card effect for a record of a level file. Each effect registers itself in its .cpp:
//
//     CARD_EFFECT(Freeze, FreezeCardEffect)
//
// The class of an effect may have two static functions. std::string Validate(const CardEffectSettings&, const LevelSettingsInput&, const
// CardSettingsInfo& owner) returns what is wrong with a record. Create() is needed if a record can stand for one of several classes.
// Effects that only table elements create aren't registered.
class CardEffectFactory {
public:
    struct Kind {
        BaseCardEffect* (*make)(CardEffectSettings& settings, Card& card);
        std::string (*validate)(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
    };

    static BaseCardEffect* CreateEffect(CardEffectSettings& settings, Card& card);  // null for an unknown type
    static const Kind* Find(CardEffectType type);
    static bool HasKind(CardEffectType type) { return Find(type); }

    template <class T>
    static bool Add(CardEffectType type) {
        Kind kind{[](CardEffectSettings& settings, Card& card) -> BaseCardEffect* {
                      if constexpr (requires { &T::Create; })
                          return T::Create(settings, card);
                      else
                          return &card.Controller.Make<T>(settings, card);
                  },
                  nullptr};
        if constexpr (requires { &T::Validate; })
            kind.validate = &T::Validate;
        return Add(type, kind);
    }

private:
    static bool Add(CardEffectType type, Kind kind);
};

#define CARD_EFFECT(type, Class) static const bool is##Class##Known = CardEffectFactory::Add<Class>(CardEffectType::type);
