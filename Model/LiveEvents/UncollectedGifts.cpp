#include "Model/LiveEvents/UncollectedGifts.h"

#include <utility>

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
