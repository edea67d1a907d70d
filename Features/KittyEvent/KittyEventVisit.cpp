#include "Features/KittyEvent/KittyEventModel.h"
#include "Players/Compete.h"

// What is in a chest comes with the server's answer, and ChestOpened tells of it.
static bool WindYarn(Guest& guest) {
    auto& yarn = KittyEventModel::Instance();
    if (Compete(guest, yarn))
        return true;
    for (int32_t chest = 0; chest < std::ssize(yarn.TeamRewards()); ++chest)
        yarn.ClaimReward(chest);
    return false;
}

VISIT(KittyEvent, WindYarn)
