#pragma once

#include "Utility/ByPlace.h"

// An event whose points are multiplied: by a running bonus, and mostly by hard levels, too. It enters itself at the end of its
// .cpp, with its place in the bubble that tells what counts more, and with its icon:
//
//     BONUS_EVENT(KittyEvent, 5, "event_icon_kitty_event", BonusEvent::HardLevelsCount, [] { return Yarn().IsJoined(); })
//
struct BonusEvent {
    enum Kind { HardLevelsCount, OnlyBonusCounts };

    const char* icon;
    Kind kind;
    bool (*isOn)();  // whether the player takes part

    static ByPlace<BonusEvent>& All();
};

#define BONUS_EVENT(Name, place, icon, kind, ...) \
    static const bool isBonusEvent##Name = BonusEvent::All().Enter(place, #Name, {icon, kind, __VA_ARGS__});
