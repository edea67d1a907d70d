#pragma once

#include "GameMechanics/PropellerHelper.h"
#include "Services/Bundles/DataAssetSettings.h"

// Copters fly to a card on the table and remove it. These weights say how much they prefer each card effect and card type. Effects that
// aren't listed have the weight 1, card types that aren't listed have 0.
struct GameplaySettings : DataAssetSettings<GameplaySettings> {
    std::vector<CardEffectPropellerWeight> CardEffectPropellerWeights;
    std::vector<CardTypePropellerWeight> CardTypePropellerWeights;
    RECORD(GameplaySettings, CardEffectPropellerWeights, CardTypePropellerWeights)

    ::PropellerHelper CreatePropellerHelper() const { return {CardEffectPropellerWeights, CardTypePropellerWeights}; }
};
