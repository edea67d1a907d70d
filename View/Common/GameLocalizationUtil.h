#pragma once

#include <cstdint>
#include <string>

class GameLocalizationUtil {
public:
    // Returns the badge's name in the player's language, for example "Teapot", or "Patch" if the badge is newer than this version of the
    // game.
    static const std::string& GetBadgeName(int32_t badgeId);
};
