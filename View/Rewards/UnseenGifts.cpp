#include "View/Rewards/UnseenGifts.h"

#include "View/Rewards/RewardsPopup.h"

#include <algorithm>

void UnseenGifts::MarkSeen(size_t count) {
    _gifts.erase(_gifts.begin(), _gifts.begin() + static_cast<long>(std::min(count, _gifts.size())));
}

void UnseenGifts::Show(std::string_view title) {
    auto gifts = std::move(_gifts);
    _gifts.clear();
    if (!gifts.empty() && !PopupManager::Instance().IsRemovingAll())
        RewardsPopup::Show(Reward::MergeRewards(gifts), nullptr, {.term = title, .animate = false});
}
