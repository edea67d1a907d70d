#pragma once

#include <cstdint>
#include <string>

class GameLocalizationUtil {
public:
    static const std::string& GetBadgeName(int32_t badgeId);  // "Teapot"; "Patch" for one that came after this game
};
