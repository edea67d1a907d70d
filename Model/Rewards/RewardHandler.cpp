#include "Model/Rewards/RewardHandler.h"

#include "Utility/Log.h"

#include <map>
#include <stdexcept>

static RewardHandler& Entry(RewardFamily family) {
    static std::map<RewardFamily, RewardHandler> handlers;
    return handlers[family];
}

bool RegisterRewardHandler(RewardFamily family, RewardHandler handler) {
    if (Entry(family))
        throw std::logic_error(Compose("two models have registered for the reward family ", static_cast<int>(family)));
    Entry(family) = handler;
    return true;
}

RewardHandler FindRewardHandler(RewardFamily family) { return Entry(family); }
