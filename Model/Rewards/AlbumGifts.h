#pragma once

#include "Records/Rewards/Reward.h"

// Which gifts hold album pieces now. The album knows, and whoever gives such gifts asks here.
struct AlbumGifts {
    Rewards forRoom;            // a finished one
    bool inDailyBonus = false;  // its milestones bring their `CollectionRewards`, too

    static AlbumGifts Now() { return Ask ? Ask() : AlbumGifts(); }
    static inline AlbumGifts (*Ask)() = nullptr;
};
