/*
 * Describes the gifts of the daily bonus, grouped into weeks, and the rewards that belong to point
 * milestones. GetConfig finds a week by its ConfigOrder, not by its place in the list, and
 * ValidateSettings makes sure that each week has seven days.
 */
#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"

struct DailyRewardSettings {
    int32_t Day = 0;
    std::vector<Reward> Rewards;
    RECORD(DailyRewardSettings, Day, Rewards)
};

// The gifts of the daily bonus for one week.
struct DailyRewardConfigOrder {
    int32_t ConfigOrder = 0;
    std::vector<DailyRewardSettings> Days;
    RECORD(DailyRewardConfigOrder, ConfigOrder, Days)
};

struct DailyMilestoneSettings {
    int32_t Points = 0;
    std::vector<Reward> Rewards, CollectionRewards;
    RECORD(DailyMilestoneSettings, Points, Rewards, CollectionRewards)
};

struct DailyBonusSettings : DataAssetSettings<DailyBonusSettings> {
    bool enabled = false;
    int32_t unlockLevel = 11;
    std::vector<DailyRewardConfigOrder> configs;
    std::vector<DailyMilestoneSettings> milestones;
    RECORD(DailyBonusSettings, enabled, unlockLevel, configs, milestones)

    const DailyRewardConfigOrder* GetConfig(int order) const {
        // If two weeks have the same ConfigOrder, the first one counts.
        for (auto& config : configs)
            if (config.ConfigOrder == order)
                return &config;
        return nullptr;
    }

    std::string ValidateSettings() const {
        for (auto& config : configs)
            if (config.Days.size() != 7)
                return "A daily bonus has seven days!";
        // A bonus that is switched off may have no weeks, so the default values pass. The length
        // of a week is checked in both cases.
        return enabled && configs.empty() ? "There is no daily bonus!" : "";
    }
};
