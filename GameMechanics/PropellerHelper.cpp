#include "GameMechanics/PropellerHelper.h"

#include "GameMechanics/Data/CardEffectType.h"

RECORD_MEMBERS(CardEffectPropellerWeight, EffectType, Weight)

namespace {
template <class Weights, class Type>
void SetWeight(Weights& weights, Type type, int32_t weight) {
    auto index = static_cast<size_t>(type);
    if (index < weights.size())
        weights[index] = weight;
}
}  // namespace

PropellerHelper::PropellerHelper(const std::vector<CardEffectPropellerWeight>& effects, const std::vector<CardTypePropellerWeight>& cards) {
    for (auto& effect : effects)
        SetWeight(_effectWeights, effect.EffectType, effect.Weight);
    for (auto& card : cards)
        SetWeight(_cardWeights, card.CardType, card.Weight);
}
