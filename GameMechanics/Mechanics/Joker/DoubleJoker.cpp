#include "GameMechanics/Mechanics/Joker/DoubleJoker.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/RewardType.h"

CARD_TYPE(DoubleJoker, DoubleJoker)

bool DoubleJoker::IsMatching(const CardFilter& filter) const {
    return filter.IsMatching(CardUtil::BlackColorFilter) || filter.IsMatching(CardUtil::RedColorFilter);
}

bool DoubleJoker::CanBeUsedByBooster(RewardType booster) const { return booster == RewardType::TrashCan; }

bool DoubleJoker::CanPlayOnOtherCardImplementation(Card& baseCard, bool) {
    if (baseCard.CardType() == ::CardType::Wildcard)
        return true;
    auto* other = baseCard.AsFilterable();
    return other && (other->IsMatching(CardUtil::BlackColorFilter) || other->IsMatching(CardUtil::RedColorFilter));
}
