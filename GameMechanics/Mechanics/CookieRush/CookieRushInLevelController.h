#pragma once

#include "GameMechanics/Mechanics/Streak/StreakController.h"

// Counts cookies, the points of an event. A full streak (enough cards played in a row) brings one cookie for each card,
// coin or copter of its reward.
class CookieRushInLevelController final : public LevelRule, public IStreakListener {
public:
    using LevelRule::LevelRule;

    int32_t Amount = 0;

    int32_t CalculatePoints(const StreakRewardAssigned& reward) const;
    std::string Describe() const override;
    void OnStreakReward(const StreakRewardAssigned& reward, int32_t change) override { Amount += change * CalculatePoints(reward); }
};
