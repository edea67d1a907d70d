#pragma once

#include "Records/Rewards/Reward.h"

// Tells other features which gifts contain album pieces now. CollectionModel sets `Provider`, because features
// don't include each other's models.
struct AlbumGifts {
    Rewards forRoom;            // added to the gifts for a finished room
    bool inDailyBonus = false;  // the milestones of the daily bonus give their `CollectionRewards`, too
    bool inFamily = false;      // the chests of the Family feature contain album pieces, too

    // Settings for guild members who give each other shards, the currency of the album.
    bool canBeUsed = false;
    int64_t shardDonationTimeoutInHours = 0;  // between two requests for shards
    int32_t coinsPerShardDonation = 0;        // reward for giving a shard

    static AlbumGifts Now() { return Provider ? Provider() : AlbumGifts(); }
    static inline AlbumGifts (*Provider)() = nullptr;
};
