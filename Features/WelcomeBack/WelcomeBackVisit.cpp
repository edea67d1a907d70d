#include "Features/WelcomeBack/WelcomeBackUtil.h"
#include "Players/Visit.h"

// A simulated player collects the gifts for coming back after some days.
static bool ComeBack(SimulatedPlayer& player) {
    player.Receive(WelcomeBackUtil::ClaimGifts());
    return false;
}

VISIT(WelcomeBack, ComeBack)
