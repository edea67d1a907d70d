#include "GameMechanics/PropellerHelper.h"

#include "GameMechanics/Data/CardEffectType.h"

RECORD_MEMBERS(CardEffectPropellerWeight, EffectType, Weight)

namespace {
template <class Weights, class Type>
void Set(Weights& weights, Type type, int32_t weight) {
    if (auto index = static_cast<size_t>(type); index < weights.size())
        weights[index] = weight;
}
}  // namespace

PropellerHelper::PropellerHelper(const std::vector<CardEffectPropellerWeight>& effects, const std::vector<CardTypePropellerWeight>& cards) {
    for (auto& effect : effects)
        Set(_effectWeights, effect.EffectType, effect.Weight);
    for (auto& card : cards)
        Set(_cardWeights, card.CardType, card.Weight);
}
