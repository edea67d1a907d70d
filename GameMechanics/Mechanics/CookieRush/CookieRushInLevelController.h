#pragma once

#include "GameMechanics/Mechanics/Streak/StreakController.h"

// While cookies are baked, full streaks bring some along: one for each card, coin and copter that they pay.
class CookieRushInLevelController final : public LevelRule, public IStreakListener {
public:
    using LevelRule::LevelRule;

    int32_t Amount = 0;

    int32_t CalculatePoints(const StreakRewardAssigned& reward) const;
    std::string Describe() const override;
    void OnStreakReward(const StreakRewardAssigned& reward, int32_t change) override { Amount += change * CalculatePoints(reward); }
};
