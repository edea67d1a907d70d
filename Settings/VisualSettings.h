#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "Services/Bundles/DataAssetSettings.h"

#include <string>

// Which pictures show what.
struct VisualSettings : DataAssetSettings<VisualSettings> {
    int32_t areaBlurDownsample = 1, areaBlurIterations = 1;
    RECORD(VisualSettings, areaBlurDownsample, areaBlurIterations)

    static const std::string& GetCardNumberName(CardRankInfo card);
    static const char* GetSuitImageName(CardSuit suit);
    // The sign of a colour or a suit, as it stands on a bow or a shell.
    static const char* GetConditionImageName(const CardFilter& filter);
};
