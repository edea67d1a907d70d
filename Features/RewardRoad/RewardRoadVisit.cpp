#include "Features/RewardRoad/RewardRoadModel.h"
#include "Players/Visit.h"

// A simulated player watches a video and takes the next gift of the road for it.
static bool TakeStep(SimulatedPlayer& player) {
    auto& road = RewardRoadModel::Instance();
    if (!road.IsActive() || !player.TryToWatch(VideoAdsPlacement::RewardRoad))
        return false;

    int index = road.State()->currentMilestoneIndex;
    auto received = road.CompletedMilestone(index);  // gives the gift and moves on to the next one
    if (!received)
        return false;

    auto gifts = received->grandPrize;
    gifts.push_back(received->reward);
    player.Receive("gift of the road", road.State()->id, index, gifts);  // only reports the gifts, which the player already has
    return true;
}

VISIT(RewardRoad, TakeStep)
