#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Colour.h"

struct LuckyMailLevelReward {
    ::Reward Reward;
    double Probability = 0;  // weight among the letters that are still closed
    RECORD(LuckyMailLevelReward, Reward, Probability)
};

// The letters of one round. The player opens one of them.
struct LuckyMailLevel {
    std::vector<LuckyMailLevelReward> Rewards;
    RECORD(LuckyMailLevel, Rewards)
    bool IsBonus() const;  // true if none of the letters can end the run
};

// The letters of a run, round by round.
struct LuckyMailConfig {
    int32_t ConfigOrder = 0;
    std::vector<LuckyMailLevel> levels;
    RECORD(LuckyMailConfig, ConfigOrder, levels)
};

// Settings of Lucky Mail. In each round of a run, the player opens a letter that contains a reward, or ends the run.
struct LuckyMailSettings : DataAssetSettings<LuckyMailSettings> {
    std::vector<LuckyMailConfig> configs;  // each run uses one of them at random
    LuckyMailConfig tutorialConfig;        // for the first run of a player
    Colour DefaultLevelColor, BonusLevelColor;
    RECORD(LuckyMailSettings, configs, tutorialConfig, DefaultLevelColor, BonusLevelColor)

    std::string ValidateSettings() const;
};
