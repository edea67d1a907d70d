#pragma once

#include "Records/Rewards/Reward.h"
#include "Records/Rewards/RewardKind.h"

// A model that stores a family of rewards registers a function for it at the end of its .cpp. `Reward::Assign` calls this function to
// give the player a reward of that family:
//
//     CREDITS(Badge, [](Reward& reward, RewardSource) { UserModel::Instance().UnlockBadge(reward.Amount); })
//
using CreditReward = void (*)(Reward& reward, RewardSource source);
bool EnterCredit(RewardFamily family, CreditReward credit);
CreditReward FindCredit(RewardFamily family);  // null if no model stores this family

#define CREDITS(family, ...) static const bool credits##family = EnterCredit(RewardFamily::family, __VA_ARGS__);
