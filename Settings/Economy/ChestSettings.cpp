#include "Settings/Economy/ChestSettings.h"

const std::vector<Reward>& ChestSettings::GetRewardsForChest(RewardType type) const {
    for (auto& content : chestContentSettings)
        if (content.rewardType == type)
            return content.rewards;
    return smallChestRewards;
}

const char* ChestSettings::GetSprite(RewardType type) {
    auto isOneOf = [number = static_cast<int32_t>(type)](int first, int last) { return number >= first && number <= last; };
    if (isOneOf(18, 23) || isOneOf(96, 96) || isOneOf(100, 104))
        return "battle_pass_suitcase_1";
    if (isOneOf(24, 25) || isOneOf(90, 91))
        return "battle_pass_suitcase_2";
    if (isOneOf(26, 27) || isOneOf(92, 93))
        return "battle_pass_suitcase_3";
    if (isOneOf(28, 29) || isOneOf(94, 95))
        return "battle_pass_suitcase_4";
    if (isOneOf(33, 33))
        return "cup_reward_3";
    if (isOneOf(34, 34))
        return "cup_reward_2";
    if (isOneOf(35, 35) || isOneOf(122, 122))
        return "cup_reward_1";
    if (isOneOf(36, 37))
        return "streak_cup_reward_4";
    if (isOneOf(42, 47))
        return "streak_cup_reward_2";
    if (isOneOf(48, 52))
        return "streak_cup_reward_1";
    return "streak_cup_reward_3";
}
