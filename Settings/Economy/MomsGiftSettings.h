#pragma once

#include "GameMechanics/Data/MomsGift.h"
#include "Services/Bundles/DataAssetSettings.h"

// Mom's Gift: the rewards that players bring into a level after several wins in a row.
struct MomsGiftSettings : DataAssetSettings<MomsGiftSettings> {
    int32_t UnlockLevel = 30, SeedsControlLevel = 50;
    std::vector<MomsGiftReward> Rewards;
    RECORD(MomsGiftSettings, UnlockLevel, SeedsControlLevel, Rewards)

    int MaxStreak() const { return static_cast<int>(Rewards.size()); }
    MomsGiftLevelStarter CreateByLevel(int level) const;
};
