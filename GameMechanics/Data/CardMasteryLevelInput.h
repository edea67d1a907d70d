#pragma once

#include "GameMechanics/Data/CardRankInfo.h"

// Saves and messages contain the numbers: never change one.
ENUM(PointCountType, int32_t, CardCount = 1, RankCount = 2)

// Settings of an event in which cards of one colour bring points: one for each card, or as many as its rank.
struct CardMasteryLevelInput {
    bool IsEnabled = false;
    CardColor TargetColor = CardColor::Red;
    ::PointCountType PointCountType = ::PointCountType::RankCount;
};
