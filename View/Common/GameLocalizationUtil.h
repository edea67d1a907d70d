#pragma once

#include <cstdint>
#include <string>

class GameLocalizationUtil {
public:
    // For example "Teapot"; "Patch" if the badge is newer than this version of the game.
    static const std::string& GetBadgeName(int32_t badgeId);
};
