#include "Features/BalloonHunt/BalloonHuntModel.h"
#include "Players/Visit.h"

static bool PopBalloon(SimulatedPlayer& player) {
    auto& hunt = BalloonHuntModel::Instance();
    if (!hunt.IsActive())
        return false;
    hunt.OnShow();
    if (hunt.ShouldStartNewTemplate())
        hunt.StartNewTemplate();
    if (!hunt.State()->PopUnlocked && !(player.Pays(hunt.PopPrice()) && hunt.BuyPop()))
        return false;
    for (auto balloons = hunt.State()->BallonIds; int32_t balloon : balloons)
        if (auto gift = hunt.Pop(balloon)) {
            player.Receive({*gift});
            return true;
        }
    return false;
}

VISIT(BalloonHunt, PopBalloon)
