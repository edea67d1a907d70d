#pragma once

#include "GameMechanics/Mechanics/Streak/StreakController.h"

// Counts cookies for an event: a full streak brings one for each card, coin and copter of its reward.
class CookieRushInLevelController final : public LevelRule, public IStreakListener {
public:
    using LevelRule::LevelRule;

    int32_t Amount = 0;

    int32_t CalculatePoints(const StreakRewardAssigned& reward) const;
    std::string Describe() const override;
    void OnStreakReward(const StreakRewardAssigned& reward, int32_t change) override { Amount += change * CalculatePoints(reward); }
};
