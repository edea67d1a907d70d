#include "GameMechanics/Mechanics/Joker/JokerCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/RewardType.h"

CARD_TYPE(Joker, JokerCard)

void JokerCard::OnInitialized() {
    if (SettingsInfo.isRandom)
        SettingsInfo.JokerFilter = Controller.RandomnessProvider.GetRandomFilter(SettingsInfo.RandomType);
}

std::optional<CardColor> JokerCard::GetCardColor() const {
    auto filter = JokerFilter();
    if (filter.IsRankFilter())
        return std::nullopt;
    return filter.IsSuitFilter() ? CardUtil::GetColor(filter.TargetSuit) : filter.TargetColor;
}

bool JokerCard::CanBeUsedByBooster(RewardType booster) const { return JokerFilter().IsSuitFilter() || booster != RewardType::HappyJoker; }

std::string JokerCard::DescribeKind() const { return ToJson(JokerFilter(), {.enumNames = true}); }

bool JokerCard::CanPlayOnOtherCardImplementation(Card& baseCard, bool) {
    if (baseCard.CardType() == ::CardType::Wildcard)
        return true;
    auto* other = baseCard.AsFilterable();
    return other && other->IsMatching(JokerFilter());
}
