#include "Features/BalloonHunt/BalloonHuntModel.h"
#include "Players/Visit.h"

// Pays for a pop, and pops the first balloon that is left.
static bool PopBalloon(SimulatedPlayer& player) {
    auto& hunt = BalloonHuntModel::Instance();
    if (!hunt.IsActive())
        return false;
    hunt.OnShow();
    if (hunt.ShouldStartNewTemplate())  // all gifts behind the balloons are found
        hunt.StartNewTemplate();        // brings new balloons with new gifts

    bool canPop = hunt.State()->PopUnlocked || (player.AgreesToPay(hunt.PopPrice()) && hunt.BuyPop());
    if (!canPop)
        return false;

    auto balloonIds = hunt.State()->BallonIds;
    for (int32_t balloonId : balloonIds) {
        auto gift = hunt.Pop(balloonId);  // returns nothing if the balloon is already popped
        if (gift) {
            player.Receive({*gift});
            return true;
        }
    }
    return false;
}

VISIT(BalloonHunt, PopBalloon)
