#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Utility/Colour.h"

#include <string>

struct LevelConfig;

// Colours tell how hard a level is: on its screen and on all popups around it.
struct LevelSkin {
    std::string_view colour, frame;  // in the names of sprites
    Colour backing;           // of cream letters on cloth of that colour

    std::string Sprite(std::string_view subject) const;  // of "popup_bg": "popup_bg_purple"

    std::string FrameSprite(std::string_view subject) const;  // of "top": "top_hard"

    static const LevelSkin& Of(const LevelConfig& level);
    static const LevelSkin& Of(LevelDifficulty difficulty, bool isLeague);
};
