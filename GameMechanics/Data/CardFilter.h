#pragma once

#include "GameMechanics/Data/CardRankInfo.h"

// Level files contain the numbers: never change one.
ENUM(CardFilterType, int32_t, Color = 0, Suit = 1, Rank = 2)

// Level files contain the numbers: never change one.
ENUM(RandomCardFilterType, int32_t, RandomColor = 0, RandomSuit = 1)

// A condition for a card: its colour, its suit or its rank.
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
    // Returns whether cards that fit the other filter can also fit this one. A filter for any colour (Mixed) fits a filter for black cards,
    // but not the other way round.
    bool IsMatching(const CardFilter& other) const;
};

struct CardFiltersList {
    std::vector<CardFilter> CardFilters;
    RECORD(CardFiltersList, CardFilters)
};
