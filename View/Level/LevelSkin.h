#pragma once

#include "Utility/Colour.h"

#include <string>

enum class LevelDifficulty : int32_t;
struct LevelConfig;

// The colours that show how hard a level is, on its screen and on the popups before and after it.
struct LevelSkin {
    std::string_view colour, frame;  // parts of sprite names
    Colour backing;  // the value of Label::backing, the colour behind the letters, for cream text on this colour
    Colour ribbonBacking;  // the same for the title of a popup, which is on a ribbon

    std::string Sprite(std::string_view subject) const;  // for "popup_bg" returns "popup_bg_purple"

    std::string FrameSprite(std::string_view subject) const;  // for "top" returns "top_hard"

    static const LevelSkin& Of(const LevelConfig& level);
    static const LevelSkin& Of(LevelDifficulty difficulty, bool isLeague);
};
