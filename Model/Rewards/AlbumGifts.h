#pragma once

#include "Records/Rewards/Reward.h"

// Tells other features which gifts contain album pieces now. CollectionModel sets `Ask`, because features
// don't include each other's models.
struct AlbumGifts {
    Rewards forRoom;            // added to the gifts for a finished room
    bool inDailyBonus = false;  // the milestones of the daily bonus give their `CollectionRewards`, too
    bool inFamily = false;      // the chests of the family contain some, too

    // For guild members who give each other shards.
    bool canBeUsed = false;
    int64_t shardDonationTimeoutInHours = 0;  // between two requests
    int32_t coinsPerShardDonation = 0;        // for the player who gives

    static AlbumGifts Now() { return Ask ? Ask() : AlbumGifts(); }
    static inline AlbumGifts (*Ask)() = nullptr;
};
