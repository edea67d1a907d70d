#include "View/Collection/AlbumGiftFlight.h"

#include "GameMechanics/Data/RewardType.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/Popup/PopupManager.h"

// When the player closes a popup of the album, its gifts fly to the counters of the home screen. `held` keeps them out of the counters
// until they arrive. If the home screen isn't visible, nothing flies, and the counters include the gifts at once.
void FlyAlbumGiftsHome(const std::vector<Ref<RewardRenderer>>& gifts, HeldGifts held) {
    auto main = MainScreenController::Instance;
    // The album's popup is still open. If it is the only one, the player sees the home screen next.
    bool isHomeBelow = main && main->IsHomeScreenSelected() && PopupManager::Instance().NumOfPopups() <= 1;
    if (!isHomeBelow)
        return;

    auto header = main->homeScreen->header;
    header->Collect(gifts, std::move(held), /*flyToPlayButton=*/true);
    // Collect() ignores badges. They fly to the player's picture.
    for (auto& gift : gifts)
        if (gift && gift->Reward.RewardType == RewardType::UserBadge)
            header->JumpToUserProfileButton(gift, /*delay=*/0.15f);
}
