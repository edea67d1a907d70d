#include "Settings/Economy/StreakSettings.h"

// There are two kinds of streaks. `Streaks` reward the player for cards played in a row. `NextCardStreaks` reward cards drawn in a row, as
// a comfort when nothing fits. They are unlocked in a later level.
LevelStreakSettings StreakSettings::CreateForLevel(int userLevel, const LevelSettingsBoard& board) const {
    LevelStreakSettings level;
    level.StreakEnabled = userLevel >= enabledFromLevel;
    level.Streaks = board.customStreaks.empty() ? streaks : board.customStreaks;
    level.StreakRandomCards = randomCards;
    level.NextStreakEnabled = level.StreakEnabled && nextCardStreakEnabled && userLevel >= nextCardStreakUnlocked;
    level.NextCardStreaks = nextCardStreaks;  // not used if NextStreakEnabled is false
    return level;
}

std::string StreakSettings::ValidateSettings() const {
    for (auto* list : {&streaks, &nextCardStreaks})
        for (auto& streak : *list)
            if (streak.cardsNeeded <= 0)
                return "A streak needs cards!";
    return {};
}
