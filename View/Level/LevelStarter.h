#pragma once

#include "GameMechanics/Data/PowerUpLevelInfo.h"

#include <optional>
#include <vector>

// Begins the player's next level, from anywhere.
class LevelStarter {
public:
    static void StartNextLevel(const std::vector<RewardType>& powerUps = {}, int bonusDeckCards = 0,
                               std::optional<RewardType> bonusPowerUp = {});
    // Takes those that the player has, and pays for them.
    static std::vector<PowerUpLevelInfo> FilterAndUpdatePowerUps(const std::vector<RewardType>& powerUps);
    // A level file for whoever builds it, whatever the player has reached.
    static void StartLevelFile(int number);
};
