#pragma once

#include "View/Rewards/RewardRenderer.h"

// From a feast of the album to the counters and buttons, when home lies right below it. Otherwise they go with the popup.
void FlyAlbumGiftsHome(const std::vector<Ref<RewardRenderer>>& gifts);
