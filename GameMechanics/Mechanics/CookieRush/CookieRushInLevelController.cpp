/*
 * Converts a streak reward into cookies, which OnStreakReward multiplies by its change and adds to
 * Amount.
 */
#include "GameMechanics/Mechanics/CookieRush/CookieRushInLevelController.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

LEVEL_RULE(CookieRushInLevelController, LevelRulePlace::CookieRush)

int32_t CookieRushInLevelController::CalculatePoints(const StreakRewardAssigned& reward) const {
    if (!Engine.LevelConfig().LevelLiveEvents.EnabledCookieRush)
        return 0;
    // A reward of three cards brings 3; coins and propellers carry their number in amount instead.
    bool paysCards = reward.type != StreakRewardType::Coins && reward.type != StreakRewardType::Propeller;
    return paysCards ? static_cast<int32_t>(reward.Cards.size()) : reward.amount;
}

std::string CookieRushInLevelController::Describe() const { return Compose("cookies ", Amount); }
