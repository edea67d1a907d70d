#include "Settings/Economy/StreakSettings.h"

std::string StreakSettings::ValidateSettings() const {
    for (auto* list : {&streaks, &nextCardStreaks})
        for (auto& streak : *list)
            if (streak.cardsNeeded <= 0)
                return "A streak needs cards!";
    return {};
}
