#pragma once

#include "GameMechanics/Controllers/LevelRule.h"

struct StreakRewardAssigned;

// While cookies are baked, full streaks bring some along: one for each card, coin and copter that they pay.
class CookieRushInLevelController final : public LevelRule {
public:
    using LevelRule::LevelRule;

    int32_t Amount = 0;

    int32_t CalculatePoints(const StreakRewardAssigned& reward) const;
    std::string Describe() const override;
};
