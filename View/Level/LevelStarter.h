#pragma once

#include "GameMechanics/Data/LevelDifficulty.h"
#include "GameMechanics/Data/MomsGift.h"
#include "GameMechanics/Data/PowerUpLevelInfo.h"

#include <optional>
#include <vector>

struct LevelJourneySettings;
struct RigLevelTestData;

// Starts a level from anywhere in the game, or returns home. GoHome() and StartNextLevel() do nothing while a scene is being loaded, so the
// first request wins.
class LevelStarter {
public:
    static void GoHome();
    static void StartNextLevel(const std::vector<RewardType>& powerUps = {}, int bonusDeckCards = 0,
                               std::optional<RewardType> bonusPowerUp = {});
    // Returns the given power-ups that the player owns, and takes one of each out of the wallet. Adds all power-ups that are unlimited at
    // the moment. Returns none for a bonus level.
    static std::vector<PowerUpLevelInfo> FilterAndUpdatePowerUps(const std::vector<RewardType>& powerUps);
    // For developers: starts a level with the progress of a player who has just reached it. Uses the difficulty of the level's place in the
    // journey, unless another one is given.
    static void StartWithMatchingProgress(const RigLevelTestData& test, std::optional<LevelDifficulty> difficulty = {});
    // Starts a level file independently of its place in the journey and of the player's progress.
    static void StartLevelFile(int number, LevelDifficulty difficulty = LevelDifficulty::Regular,
                               std::vector<PowerUpLevelInfo> powerUps = {});

private:
    static void Start(const LevelJourneySettings& journey, MomsGiftLevelStarter gift, std::vector<PowerUpLevelInfo> powerUps,
                      int bonusDeckCards = 0, std::optional<RewardType> bonusPowerUp = {});
};
