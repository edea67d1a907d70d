#include "Settings/Economy/StreakSettings.h"

LevelStreakSettings StreakSettings::CreateForLevel(int userLevel, const LevelSettingsBoard& board) const {
    LevelStreakSettings level;
    level.StreakEnabled = userLevel >= enabledFromLevel;
    level.Streaks = board.customStreaks.empty() ? streaks : board.customStreaks;
    level.StreakRandomCards = randomCards;
    level.NextStreakEnabled = level.StreakEnabled && nextCardStreakEnabled && userLevel >= nextCardStreakUnlocked;
    if (level.StreakEnabled)
        level.NextCardStreaks = nextCardStreaks;
    return level;
}

std::string StreakSettings::ValidateSettings() const {
    for (auto* list : {&streaks, &nextCardStreaks})
        for (auto& streak : *list)
            if (streak.cardsNeeded <= 0)
                return "A streak needs cards!";
    return {};
}
