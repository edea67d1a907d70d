#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Colour.h"

struct LuckyMailLevelReward {
    ::Reward Reward;
    double Probability = 0;  // its share among those that are left
    RECORD(LuckyMailLevelReward, Reward, Probability)
};

// Four letters, of which one is chosen.
struct LuckyMailLevel {
    std::vector<LuckyMailLevelReward> Rewards;
    RECORD(LuckyMailLevel, Rewards)
    bool IsBonus() const;  // nothing can go wrong
};

struct LuckyMailConfig {
    int32_t ConfigOrder = 0;
    std::vector<LuckyMailLevel> levels;
    RECORD(LuckyMailConfig, ConfigOrder, levels)
};

// What is in the letters.
struct LuckyMailSettings : DataAssetSettings<LuckyMailSettings> {
    std::vector<LuckyMailConfig> configs;  // a run is one of them
    LuckyMailConfig tutorialConfig;        // the first one of each player
    Colour DefaultLevelColor, BonusLevelColor;
    RECORD(LuckyMailSettings, configs, tutorialConfig, DefaultLevelColor, BonusLevelColor)

    std::string ValidateSettings() const;
};
