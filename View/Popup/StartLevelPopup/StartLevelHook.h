#pragma once

#include "Utility/Trackable.h"
#include "Utility/Registrations.h"

class LevelViewController;

// Functions with which events open another popup before StartLevelPopup. They are called in this order until one returns true. True means
// that the function has opened a popup, which opens StartLevelPopup afterwards.
enum class BeforeStartPopupOrder { InviteToLeague, ShowLateFall };
enum class AfterGivingUpOrder { ShowFall };

// An event registers its function at the end of its .cpp:
//
//     BEFORE_START_POPUP(InviteToLeague)  // bool InviteToLeague(): the player has tapped Play at home
//     AFTER_GIVING_UP(ShowFall)           // bool ShowFall(Ref<LevelViewController> level): the level that StartLevelPopup offers again
//
using BeforeStartPopup = Registrations<bool (*)()>;
using AfterGivingUp = Registrations<bool (*)(Ref<LevelViewController> level)>;
BeforeStartPopup& GetBeforeStartPopup();
AfterGivingUp& GetAfterGivingUp();

#define BEFORE_START_POPUP(function) \
    static const bool isBeforeStartPopup##function = GetBeforeStartPopup().Add(BeforeStartPopupOrder::function, &function);
#define AFTER_GIVING_UP(function) \
    static const bool isAfterGivingUp##function = GetAfterGivingUp().Add(AfterGivingUpOrder::function, &function);
