#pragma once

#include "Records/Rewards/Reward.h"
#include "Records/Rewards/RewardKind.h"

// A model that stores a family of rewards registers a function for it at the end of its .cpp. `Reward::Assign` calls this function to
// give the player a reward of that family:
//
//     REWARD_HANDLER(Bonus, [](Reward& reward, RewardSource) { BonusRewardsModel::Instance().AssignBonusReward(reward); })
//
using RewardHandler = void (*)(Reward& reward, RewardSource source);
bool RegisterRewardHandler(RewardFamily family, RewardHandler handler);
RewardHandler FindRewardHandler(RewardFamily family);  // null if no model stores this family

#define REWARD_HANDLER(family, ...) static const bool handlers##family = RegisterRewardHandler(RewardFamily::family, __VA_ARGS__);
