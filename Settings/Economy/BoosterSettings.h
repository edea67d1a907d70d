#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Services/Bundles/DataAssetSettings.h"

// Prices and unlock levels of the boosters.

struct BoosterItemSettings {
    ::RewardType RewardType = ::RewardType::None;
    int32_t PackAmount = 3;
    int32_t UnlockLevel = 0;
    int32_t HintBoardCards = 0;  // its button shows a hint when the stock is empty and exactly this many cards are left on the table
    int32_t PricePerUnit = 0;
    int32_t MinOpenCards = 1;
    RECORD(BoosterItemSettings, RewardType, PackAmount, UnlockLevel, HintBoardCards, PricePerUnit, MinOpenCards)
};

struct BoosterSettings : DataAssetSettings<BoosterSettings> {
    std::vector<BoosterItemSettings> Boosters;
    int32_t UnlockGiftInMins = 600;
    RECORD(BoosterSettings, Boosters, UnlockGiftInMins)

    const BoosterItemSettings* GetSettings(RewardType type) const;
    std::string ValidateSettings() const;
};
