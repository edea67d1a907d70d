#include "Model/Rewards/RewardHandler.h"

#include "Utility/Log.h"

#include <map>
#include <stdexcept>

static RewardHandler& HandlerOf(RewardFamily family) {
    static std::map<RewardFamily, RewardHandler> handlers;
    return handlers[family];
}

bool RegisterRewardHandler(RewardFamily family, RewardHandler handler) {
    if (HandlerOf(family))
        throw std::logic_error(Compose("two models have registered for the reward family ", static_cast<int>(family)));

    HandlerOf(family) = handler;
    return true;
}

RewardHandler FindRewardHandler(RewardFamily family) { return HandlerOf(family); }
