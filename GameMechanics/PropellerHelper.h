#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"

#include <array>

struct CardEffectPropellerWeight {
    CardEffectType EffectType{};
    int32_t Weight = 0;
    RECORD_IN_SOURCE
};

struct CardTypePropellerWeight {
    ::CardType CardType = static_cast<::CardType>(0);
    int32_t Weight = 0;
    RECORD(CardTypePropellerWeight, CardType, Weight)
};

// The weights by which a copter chooses the card that it takes from the table: one for each kind of card and one for each card effect.
class PropellerHelper {
public:
    PropellerHelper() = default;
    PropellerHelper(const std::vector<CardEffectPropellerWeight>& effects, const std::vector<CardTypePropellerWeight>& cards);

    int GetWeight(CardEffectType type) const {
        return type < CardEffectType(Kinds) ? _effectWeights[static_cast<int>(type)].value_or(1) : 1;
    }
    int GetWeight(CardType type) const { return type < CardType(Kinds) ? _cardWeights[static_cast<int>(type)].value_or(0) : 0; }

private:
    static constexpr int Kinds = 64;
    std::array<std::optional<int32_t>, Kinds> _effectWeights, _cardWeights;
};
