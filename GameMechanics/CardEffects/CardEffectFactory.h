#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"

// Makes the effect that a record of a level file describes. Each effect enters itself here, in its .cpp:
//
//     CARD_EFFECT(Freeze, FreezeCardEffect)
//
// Its class may have a static std::string Validate(const CardEffectSettings&, const LevelSettingsInput&,
// const CardSettingsInfo& owner), which says what is wrong with a record; and a static Create when a record may ask for one of
// several classes. An effect that only elements make has no line.
class CardEffectFactory {
public:
    struct Kind {
        BaseCardEffect* (*make)(CardEffectSettings& settings, Card& card);
        std::string (*validate)(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
    };

    static BaseCardEffect* CreateEffect(CardEffectSettings& settings, Card& card);  // none for a type that isn't known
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
