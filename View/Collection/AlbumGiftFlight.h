#pragma once

#include "View/Rewards/RewardHeader.h"

// Lets the gifts fly from a popup of the album to the counters and buttons of the home screen, if the home screen is right below the popup.
// Otherwise the gifts disappear with the popup. `held` is what the counters of the home screen leave out for them.
void FlyAlbumGiftsHome(const std::vector<Ref<RewardRenderer>>& gifts, HeldGifts held);
