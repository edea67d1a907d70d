#include "Features/CardsMastery/CardsMasteryModel.h"
#include "Players/EventVisit.h"

static bool ShowColor(EventGuest& guest) {
    auto& mastery = CardsMasteryModel::Instance();
    if (!mastery.IsActive())
        return false;
    mastery.SetShownFirstTime();
    auto gifts = mastery.ClaimReached().gifts;
    guest.Receive(gifts);
    return !gifts.empty();
}

EVENT_VISIT(CardsMastery, 4, ShowColor)
