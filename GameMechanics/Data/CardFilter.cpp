#include "GameMechanics/Data/CardFilter.h"

#include "GameMechanics/Cards/CardUtil.h"

// Returns whether a card with this rank and suit meets the condition. Mixed stands for both colours.
bool CardFilter::IsMatching(const CardRankInfo& rank) const {
    switch (FilterType) {
    case CardFilterType::Suit: return rank.CardSuit == TargetSuit;
    case CardFilterType::Color: return TargetColor == CardColor::Mixed || CardUtil::ContainsSuit(TargetColor, rank.CardSuit);
    default: return rank.Rank == TargetRank;
    }
}

// A joker has a filter instead of a rank, for example "any black card". This function returns whether a joker with this filter meets the
// condition `other`. A joker for both colours (Mixed) counts as black and as red. But a black joker doesn't count as a card of both
// colours.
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
