#include "Features/WelcomeBack/WelcomeBackUtil.h"
#include "Players/Visit.h"

static bool ComeBack(SimulatedPlayer& player) {
    player.Receive(WelcomeBackUtil::ClaimGifts());
    return false;
}

VISIT(WelcomeBack, ComeBack)
