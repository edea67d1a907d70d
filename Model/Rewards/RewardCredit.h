#pragma once

#include "Records/Rewards/Reward.h"
#include "Records/Rewards/RewardKind.h"

// Whoever keeps the rewards of a family says so at the end of its .cpp; what `Assign` does then is that function's affair:
//
//     CREDITS(Badge, [](Reward& reward, RewardSource) { UserModel::Instance().UnlockBadge(reward.Amount); })
//
using CreditReward = void (*)(Reward& reward, RewardSource source);
bool EnterCredit(RewardFamily family, CreditReward credit);
CreditReward FindCredit(RewardFamily family);  // null when nobody keeps them

#define CREDITS(family, ...) static const bool credits##family = EnterCredit(RewardFamily::family, __VA_ARGS__);
