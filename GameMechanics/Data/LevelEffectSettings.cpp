#include "GameMechanics/Data/LevelEffectSettings.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "Utility/Log.h"

#include <algorithm>

// For every colour that a runway accepts, there must be a plane on a card or in AirplaneSettingsList.
std::string LevelEffectSettings::Validate(const LevelSettingsInput& level) const {
    if (LevelEffectType != ::LevelEffectType::Airplane)
        return {};
    List<AirplaneColor> runways, placed;
    for (auto& element : level.Board.allTableObjects)
        if (element->ElementType == TableElementType::Card)
            for (auto& effect : static_cast<const CardSettingsInfo&>(*element).EffectsList) {
                if (effect.EffectType == CardEffectType::Runway && effect.AirplaneColorsList)
                    for (auto color : effect.AirplaneColorsList->AirplaneColors)
                        runways.push_back(color);
                if (effect.EffectType == CardEffectType::Airplane && effect.AirplaneSettings)
                    placed.push_back(effect.AirplaneSettings->Color);
            }
    if (AirplaneSettingsList.empty() && placed.empty())
        return "You need to define planes for every Runway Color!";
    for (auto& airplane : AirplaneSettingsList) {
        if (airplane.WaitCounter <= 0)
            return Compose("Wait counter not set for Airplane ", NameOf(airplane.Color));
        placed.push_back(airplane.Color);
    }
    for (auto color : runways)
        if (!placed.Contains(color))
            return Compose("Not defined AirplaneSettings for Color ", NameOf(color));
    return {};
}
