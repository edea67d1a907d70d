#include "Model/LiveEvents/UncollectedGifts.h"

#include <utility>

// The event is over. Its gifts now count as gifts of an earlier event, which the home screen gives to the player.
void UncollectedGifts::End() {
    auto ended = std::exchange(uncollected, {});
    lastSeasons.insert(lastSeasons.end(), ended.begin(), ended.end());
}

Rewards UncollectedGifts::ClaimLastSeasons(RewardSource source) {
    auto gifts = std::exchange(lastSeasons, {});
    for (auto& gift : gifts)
        gift.Assign(source);
    return Reward::Summarize(gifts);
}
