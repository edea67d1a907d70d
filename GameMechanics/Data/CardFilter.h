#pragma once

#include "GameMechanics/Data/CardRankInfo.h"

ENUM(CardFilterType, int32_t, Color, Suit, Rank)

ENUM(RandomCardFilterType, int32_t, RandomColor, RandomSuit)

// One condition on a card: its colour, its suit or its rank.
struct CardFilter {
    CardFilterType FilterType = CardFilterType::Color;
    CardColor TargetColor = CardColor::Black;
    CardSuit TargetSuit = CardSuit::Clubs;
    int32_t TargetRank = 1;
    RECORD(CardFilter, FilterType, TargetColor, TargetSuit, TargetRank)

    bool IsColorFilter() const { return FilterType == CardFilterType::Color; }
    bool IsSuitFilter() const { return FilterType == CardFilterType::Suit; }
    bool IsRankFilter() const { return FilterType == CardFilterType::Rank; }

    bool IsMatching(const CardRankInfo& rank) const;
    // Whether whatever the other filter lets through could pass this one; the sides are not equal (a black filter does not
    // match a mixed one, a mixed one matches every colour).
    bool IsMatching(const CardFilter& other) const;
};

struct CardFiltersList {
    std::vector<CardFilter> CardFilters;
    RECORD(CardFiltersList, CardFilters)
};
