#include "Features/ZoveduzAdivev/ZoveduzAdivevModel.h"
#include "Players/EventVisit.h"

static bool Climb(EventGuest& guest) {
    auto& dreams = ZoveduzAdivevModel::Instance();
    if (!dreams.IsActive())
        return false;
    if (!dreams.IsParticipating() || dreams.State()->DidNotSeeStreakChange()) {
        dreams.Join();
        dreams.OnPopupShown();
        return true;
    }
    for (auto stages = dreams.State()->Stages(); auto& stage : stages)
        if (auto gifts = dreams.ClaimReward(stage); !gifts.empty()) {
            guest.Receive("dream", dreams.State()->id, stage.id, gifts);
            return true;
        }
    return false;
}

EVENT_VISIT(ZoveduzAdivev, 20, Climb)
