#pragma once

#include "Utility/Living.h"
#include "Utility/ByPlace.h"

class LevelViewController;

// What an event has to say first when the popup that stands before a level is to come. It enters a function at the end of its .cpp:
//
//     BEFORE_START_POPUP(1, InviteToLeague)  // bool InviteToLeague(): the player asked for a level at home
//     AFTER_GIVING_UP(1, ShowFall)           // bool ShowFall(Ref<LevelViewController> level): which the popup will offer again
//
// They are asked in this order, until one returns true: it has opened something, which leads on to StartLevelPopup by itself.
using BeforeStartPopup = ByPlace<bool (*)()>;
using AfterGivingUp = ByPlace<bool (*)(Ref<LevelViewController> level)>;
BeforeStartPopup& GetBeforeStartPopup();
AfterGivingUp& GetAfterGivingUp();

#define BEFORE_START_POPUP(place, function) \
    static const bool isBeforeStartPopup##function = GetBeforeStartPopup().Enter(place, #function, &function);
#define AFTER_GIVING_UP(place, function) \
    static const bool isAfterGivingUp##function = GetAfterGivingUp().Enter(place, #function, &function);
