#include "GameMechanics/Deal/CardRandomnessProvider.h"

#include "GameMechanics/Cards/CardUtil.h"

// Chooses a random condition for a card, for example "only red cards" or "only hearts".
CardFilter CardRandomnessProvider::GetRandomFilter(RandomCardFilterType type) {
    CardFilter filter;
    if (type == RandomCardFilterType::RandomColor) {
        filter.FilterType = CardFilterType::Color;
        filter.TargetColor = *GetRandom(CardUtil::Colors);
    } else {
        filter.FilterType = CardFilterType::Suit;
        filter.TargetSuit = *GetRandom(CardUtil::Suits);
    }
    return filter;
}
