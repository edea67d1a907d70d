#include "Features/KittyEvent/KittyEventModel.h"
#include "Players/Compete.h"

// Doesn't report the contents of a chest to the guest: they come later with the server's answer, and ChestOpened reports them.
static bool WindYarn(Guest& guest) {
    auto& yarn = KittyEventModel::Instance();
    if (Compete(guest, yarn))
        return true;
    for (int32_t chest = 0; chest < std::ssize(yarn.TeamRewards()); ++chest)
        yarn.ClaimReward(chest);
    return false;
}

VISIT(KittyEvent, WindYarn)
