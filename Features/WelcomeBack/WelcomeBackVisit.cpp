#include "Features/WelcomeBack/WelcomeBackUtil.h"
#include "Players/Visit.h"

static bool ComeBack(Guest& guest) {
    guest.Receive(WelcomeBackUtil::TakeGifts());
    return false;
}

VISIT(WelcomeBack, ComeBack)
