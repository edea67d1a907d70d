#pragma once

#include "GameMechanics/PropellerHelper.h"
#include "Services/Bundles/DataAssetSettings.h"

// What copters like to fetch. Whatever isn't named here counts 1 as an effect and 0 as a kind of card.
struct GameplaySettings : DataAssetSettings<GameplaySettings> {
    std::vector<CardEffectPropellerWeight> CardEffectPropellerWeights;
    std::vector<CardTypePropellerWeight> CardTypePropellerWeights;
    RECORD(GameplaySettings, CardEffectPropellerWeights, CardTypePropellerWeights)

    ::PropellerHelper CreatePropellerHelper() const { return {CardEffectPropellerWeights, CardTypePropellerWeights}; }
};
