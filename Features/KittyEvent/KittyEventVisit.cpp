#include "Features/KittyEvent/KittyEventModel.h"
#include "Players/Compete.h"

// Doesn't report the contents of a chest to the player: they come later with the server's answer, and ChestOpened reports them.
static bool WindYarn(SimulatedPlayer& player) {
    auto& yarn = KittyEventModel::Instance();
    if (Compete(player, yarn))
        return true;
    for (int32_t chest = 0; chest < std::ssize(yarn.TeamRewards()); ++chest)
        yarn.ClaimReward(chest);
    return false;
}

VISIT(KittyEvent, WindYarn)
