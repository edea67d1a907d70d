#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Model/Collection/CollectionPiece.h"
#include "Utility/RecordTypes.h"

struct Reward;
enum class RewardSource : int32_t;

// Rewards are shared: opening a pack writes its pieces into the reward, where the screen that shows it reads them.
using Rewards = std::vector<std::shared_ptr<Reward>>;

// Something that the player is given, buys or pays.
struct Reward {
    ::RewardType RewardType = ::RewardType::None;
    int32_t Amount = 0;    // a factor for multipliers; below 0 it is spent
    int32_t Duration = 0;  // minutes, for timed kinds
    std::vector<std::shared_ptr<CollectionPiece>> ClaimedCollectionPieces;
    RECORD(Reward, RewardType, Amount, Duration, ClaimedCollectionPieces)
};
