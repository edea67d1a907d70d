#pragma once

#include "Records/Rewards/Reward.h"

// Which gifts hold album pieces now. The album knows, and whoever gives such gifts asks here.
struct AlbumGifts {
    Rewards forRoom;            // a finished one
    bool inDailyBonus = false;  // its milestones bring their `CollectionRewards`, too
    bool inFamily = false;      // its chests bring some besides

    // What guild mates give each other.
    bool canBeUsed = false;
    int64_t shardDonationTimeoutInHours = 0;  // between two requests
    int32_t coinsPerShardDonation = 0;        // for whoever gives

    static AlbumGifts Now() { return Ask ? Ask() : AlbumGifts(); }
    static inline AlbumGifts (*Ask)() = nullptr;
};
