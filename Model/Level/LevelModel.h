#pragma once

#include "GameMechanics/Data/LevelConfig.h"
#include "Model/BaseModel.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/Level/LevelStatsTracker.h"
#include "Model/Level/UsedSeedManager.h"

class SolitaireEngine;
struct LevelEndResultState;

// Connects the player's models with a level. Creates the configuration of a level from the models' data, and converts the result of the
// level to the `LevelFinishedArgs` that the models get.
class LevelModel : public BaseModel<LevelModel> {
public:
    ::LevelJourneySettings LevelJourneySettings;  // of the level being played
    std::optional<::LevelFinishedArgs> LevelFinishedArgs;
    LevelStatsTracker Statistics;  // of the level being played
    int32_t BonusDeckCards = 0;

    void StartLevel(const ::LevelJourneySettings& journey, std::optional<::MomsGiftLevelStarter> momsGift, bool resetRiggedCards,
                    int bonusDeckCards, std::vector<PowerUpLevelInfo> powerUps, std::optional<RewardType> powerUpBonusReward);
    LevelConfig CreateLevelConfig(LevelSettingsInput levelSettings, int64_t lastUpdatedTimestamp);
    void OnMoveFinished(const SolitaireEngine& engine);  // call this after each move, but not once the level has ended
    void FinishLevel(const LevelEndResultState& result, SolitaireEngine& engine);
    void RefundStart();  // gives back what the player has paid for a level that couldn't be started
    void ClearSeeds(int64_t exclude) { _usedSeedManager.ClearSeeds(exclude); }

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;

private:
    LevelProgressionStats CreateProgressionStats() const;
    LevelStreakSettings CreateStreakSettings(const LevelSettingsBoard& board);
    LevelWallet CreateLevelWallet(bool areStreaksEnabled) const;
    void UpdateProgressionStats(LevelConfig& config) const;

    std::optional<::MomsGiftLevelStarter> _momsGiftLevelStarter;
    std::vector<PowerUpLevelInfo> _powerUps;
    std::optional<RewardType> _powerUpBonusReward;
    // The cards that the player can get as a random reward for a streak (several cards played in a row). Each level shuffles this
    // list, and the next level continues with the shuffled list, so that it gives other cards.
    std::vector<CardSettingsInfo> _streakRandomCards;
    bool _resetRiggedCards = false;
    bool _trackLevelActions = false, _trackWrongPlay = true;
    UsedSeedManager _usedSeedManager;
};
