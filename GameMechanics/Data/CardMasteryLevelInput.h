#pragma once

#include "GameMechanics/Data/CardRankInfo.h"

ENUM(PointCountType, int32_t, CardCount = 1, RankCount)

// Cards of one colour count for an event, a point each or as many as their rank.
struct CardMasteryLevelInput {
    bool IsEnabled = false;
    CardColor TargetColor = CardColor::Red;
    ::PointCountType PointCountType = ::PointCountType::RankCount;
};
