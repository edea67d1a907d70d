#pragma once

#include "GameMechanics/Data/CardRankInfo.h"

ENUM(CardFilterType, int32_t, Color, Suit, Rank)

ENUM(RandomCardFilterType, int32_t, RandomColor, RandomSuit)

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
