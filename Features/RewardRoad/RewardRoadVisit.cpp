#include "Features/RewardRoad/RewardRoadModel.h"
#include "Players/Visit.h"

static bool TakeStep(SimulatedPlayer& player) {
    auto& road = RewardRoadModel::Instance();
    if (!road.IsActive() || !player.TryToWatch(VideoAdsPlacement::RewardRoad))
        return false;

    int index = road.State()->currentMilestoneIndex;
    auto taken = road.CompletedMilestone(index);
    if (!taken)
        return false;

    auto gifts = taken->grandPrize;
    gifts.push_back(taken->reward);
    player.Receive("gift of the road", road.State()->id, index, gifts);
    return true;
}

VISIT(RewardRoad, TakeStep)
