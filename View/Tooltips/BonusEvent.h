#pragma once

#include "Utility/Registrations.h"

// The events whose points are multiplied, in the order of the tooltip that lists them.
enum class BonusEventOrder {
    Cup,
    ButtonJar,
    CookieRush,
    SolitaireLeague,
    KittyEvent,
    TeamBattle,
    LuckyGuess,
    BlackJack,
    HiddenGarden,
    HappyMeal,
    BattlePass,
};

// An event whose points for a won level can be multiplied: by a running bonus, and with BonusAndDifficulty also by the difficulty of the
// level. Registered at the end of its .cpp, with its icon:
//
//     BONUS_EVENT(KittyEvent, "event_icon_kitty_event", BonusEvent::BonusAndDifficulty, [] { return Yarn().IsJoined(); })
//
struct BonusEvent {
    enum Kind { BonusAndDifficulty, OnlyBonus };

    const char* icon;
    Kind kind;
    bool (*isPlayerTakingPart)();

    static Registrations<BonusEvent>& All();
};

#define BONUS_EVENT(Name, icon, kind, ...) \
    static const bool isBonusEvent##Name = BonusEvent::All().Add(BonusEventOrder::Name, {icon, kind, __VA_ARGS__});
