#include "Features/KittyEvent/KittyEventModel.h"
#include "Players/Compete.h"

// A simulated player takes part in the event Team Yarn, and opens all chests of the team that can be opened. Doesn't report the gifts from
// the chests here: they come later with the server's answer, and the event ChestOpened reports them.
static bool WindYarn(SimulatedPlayer& player) {
    auto& yarn = KittyEventModel::Instance();
    if (Compete(player, yarn))
        return true;
    for (int32_t chest = 0; chest < std::ssize(yarn.TeamRewards()); ++chest)
        yarn.ClaimReward(chest);
    return false;
}

VISIT(KittyEvent, WindYarn)
