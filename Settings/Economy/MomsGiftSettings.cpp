#include "Settings/Economy/MomsGiftSettings.h"

#include <algorithm>

MomsGiftLevelStarter MomsGiftSettings::CreateByLevel(int level) const {
    level = std::clamp(level, 0, MaxStreak());
    return {false, level, MaxStreak(), {Rewards.begin(), Rewards.begin() + level}};
}
