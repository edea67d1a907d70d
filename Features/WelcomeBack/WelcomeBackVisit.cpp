#include "Features/WelcomeBack/WelcomeBackUtil.h"
#include "Players/Visit.h"

static bool ComeBack(SimulatedPlayer& player) {
    player.Receive(WelcomeBackUtil::TakeGifts());
    return false;
}

VISIT(WelcomeBack, ComeBack)
