#include "GameMechanics/Mechanics/Airplane/AirplaneCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "Utility/Log.h"

#include <algorithm>

CARD_EFFECT(Airplane, AirplaneCardEffect)

AirplaneCardEffect::AirplaneCardEffect(CardEffectSettings& settings, Card& card) : BaseCardEffect(settings, card) {
    if (!settings.AirplaneSettings)
        settings.AirplaneSettings.emplace();  // a card of the deck may lack these settings
    RestartWait();
}

void AirplaneCardEffect::DecrementCounter() {
    if (_counter > 0 && HasOwnCard() && MyCard->IsOpen())
        --_counter;
}

bool AirplaneCardEffect::IsActive() const { return !IsDeactivated && !(MyCard && MyCard->IgnoreEffectUpdate); }

std::string AirplaneCardEffect::Describe() const { return Compose(NameOf(Color()), " for ", _counter, " seed ", Seed); }

// Returns a fault for the designer of the level, or an empty text. A plane on a card needs a runway of its colour on the same card.
std::string AirplaneCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput& level,
                                         const CardSettingsInfo& owner) {
    if (!settings.AirplaneSettings)
        return "Airplane has no AirplaneSettings";

    auto& [wait, color] = *settings.AirplaneSettings;
    auto runway = std::find_if(owner.EffectsList.begin(), owner.EffectsList.end(),
                               [](auto& effect) { return effect.EffectType == CardEffectType::Runway; });
    if (runway == owner.EffectsList.end())
        return "Runway should be added on card where airplane is placed!";
    if (!runway->AirplaneColorsList || !runway->AirplaneColorsList->Accepts(color))
        return "Runway needs to include color of placed Airplane!";
    if (wait <= 0)
        return "Airplane Wait Counter should be greater than zero!";

    // Without this level effect no plane ever flies, so its card could never be played.
    auto& effects = level.Board.LevelEffects;
    bool canFly =
        std::any_of(effects.begin(), effects.end(), [](auto& effect) { return effect.LevelEffectType == LevelEffectType::Airplane; });
    return canFly ? "" : "Airplane needs the Airplane level effect!";
}
