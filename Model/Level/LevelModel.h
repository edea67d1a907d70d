#pragma once

#include "GameMechanics/Data/LevelConfig.h"
#include "Model/BaseModel.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/Level/LevelStatsTracker.h"
#include "Model/Level/UsedSeedManager.h"

class SolitaireEngine;
struct LevelEndResultState;

// Stands between the player's state and a level: what goes into it, and what comes out.
class LevelModel : public BaseModel<LevelModel> {
public:
    ::LevelJourneySettings LevelJourneySettings;  // of the level being played
    std::optional<::LevelFinishedArgs> LevelFinishedArgs;
    LevelStatsTracker Statistics;  // of the level being played
    int32_t BonusDeckCards = 0;

    void StartLevel(const ::LevelJourneySettings& journey, std::optional<::MomsGiftLevelStarter> momsGift, bool resetRiggedCards,
                    int bonusDeckCards, std::vector<PowerUpLevelInfo> powerUps, std::optional<RewardType> powerUpBonusReward);
    LevelConfig CreateLevelConfig(LevelSettingsInput levelSettings, int64_t lastUpdatedTimestamp);
    void FinishLevel(const LevelEndResultState& result, SolitaireEngine& engine);
    void GiveBackStart();  // what a level has cost that couldn't be played after all
    void ClearSeeds(int64_t exclude) { _usedSeedManager.ClearSeeds(exclude); }

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;

private:
    void UpdateProgressionStats(LevelConfig& config) const;

    std::optional<::MomsGiftLevelStarter> _momsGiftLevelStarter;
    std::vector<PowerUpLevelInfo> _powerUps;
    std::optional<RewardType> _powerUpBonusReward;
    std::vector<CardSettingsInfo> _streakRandomCards;  // every level shuffles them on, so that chance gives others each time
    bool _resetRiggedCards = false;
    bool _trackLevelActions = false, _trackWrongPlay = true;
    UsedSeedManager _usedSeedManager;
};
