#pragma once

#include "View/Rewards/RewardHeader.h"

// Lets the gifts fly from a popup of the album to the counters and buttons of the home screen, if the home screen is right below the popup.
// Otherwise the gifts disappear with the popup. The counters don't show the gifts until then (`held`).
void FlyAlbumGiftsHome(const std::vector<Ref<RewardRenderer>>& gifts, HeldGifts held);
