#include "GameMechanics/Data/CardFilter.h"

#include "GameMechanics/Cards/CardUtil.h"

bool CardFilter::IsMatching(const CardRankInfo& rank) const {
    switch (FilterType) {
    case CardFilterType::Suit: return rank.CardSuit == TargetSuit;
    case CardFilterType::Color: return TargetColor == CardColor::Mixed || CardUtil::ContainsSuit(TargetColor, rank.CardSuit);
    default: return rank.Rank == TargetRank;
    }
}

bool CardFilter::IsMatching(const CardFilter& other) const {
    if (IsRankFilter() || other.IsRankFilter())
        return IsRankFilter() && other.IsRankFilter() && TargetRank == other.TargetRank;
    if (IsColorFilter() && other.IsColorFilter())
        return TargetColor == CardColor::Mixed || TargetColor == other.TargetColor;
    if (IsColorFilter())
        return CardUtil::ContainsSuit(TargetColor, other.TargetSuit);
    if (other.IsColorFilter())
        return CardUtil::ContainsSuit(other.TargetColor, TargetSuit);
    return TargetSuit == other.TargetSuit;
}
