#include "View/Rewards/UnseenGifts.h"

#include "View/Rewards/RewardsPopup.h"

#include <algorithm>

void UnseenGifts::MarkSeen(size_t count) {
    _gifts.erase(_gifts.begin(), _gifts.begin() + static_cast<long>(std::min(count, _gifts.size())));
}

// The popup that should have shown these gifts was closed early. Shows them in another popup, unless all popups are closing.
void UnseenGifts::Show(std::string_view title) {
    auto gifts = std::move(_gifts);
    _gifts.clear();
    if (!gifts.empty() && !PopupManager::Instance().IsRemovingAll())
        RewardsPopup::Show(Reward::MergeRewards(gifts), nullptr, {.term = title, .animate = false});
}
