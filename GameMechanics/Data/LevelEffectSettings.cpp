#include "GameMechanics/Data/LevelEffectSettings.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "Utility/Log.h"

#include <algorithm>

// Adds the colours that the runways accept, and those of the planes that stand on cards.
static void FindAirplaneColors(const LevelSettingsInput& level, List<AirplaneColor>& runwayColors, List<AirplaneColor>& planeColors) {
    for (auto& element : level.Board.allTableObjects) {
        if (element->ElementType != TableElementType::Card)
            continue;

        for (auto& effect : static_cast<const CardSettingsInfo&>(*element).EffectsList) {
            if (effect.EffectType == CardEffectType::Runway && effect.AirplaneColorsList)
                for (auto color : effect.AirplaneColorsList->AirplaneColors)
                    runwayColors.push_back(color);
            if (effect.EffectType == CardEffectType::Airplane && effect.AirplaneSettings)
                planeColors.push_back(effect.AirplaneSettings->Color);
        }
    }
}

// For every colour that a runway accepts, there must be a plane on a card or in AirplaneSettingsList.
std::string LevelEffectSettings::Validate(const LevelSettingsInput& level) const {
    if (LevelEffectType != ::LevelEffectType::Airplane)
        return {};

    List<AirplaneColor> runwayColors, planeColors;
    FindAirplaneColors(level, runwayColors, planeColors);
    if (AirplaneSettingsList.empty() && planeColors.empty())
        return "You need to define planes for every Runway Color!";

    for (auto& airplane : AirplaneSettingsList) {
        if (airplane.WaitCounter <= 0)
            return Compose("Wait counter not set for Airplane ", NameOf(airplane.Color));
        planeColors.push_back(airplane.Color);
    }
    for (auto color : runwayColors)
        if (!planeColors.Contains(color))
            return Compose("Not defined AirplaneSettings for Color ", NameOf(color));
    return {};
}
