#pragma once

#include "View/Rewards/RewardRenderer.h"

// Lets the gifts fly from a popup of the album to the counters and buttons of the home screen, if the home screen is right below the popup.
// Otherwise does nothing; the gifts disappear with the popup.
void FlyAlbumGiftsHome(const std::vector<Ref<RewardRenderer>>& gifts);
