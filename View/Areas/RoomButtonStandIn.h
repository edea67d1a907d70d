#pragma once

#include "Utility/Registrations.h"

// The buttons that home can show in place of the one to build mode. If several want to be shown, the first of them is.
enum class RoomButtonStandInOrder { SolitaireLeague };

// Such a button is registered at the end of its .cpp, with the function that says whether it is to be shown. Its template has the
// same name, "UI/HomeScreen/Buttons/SolitaireLeague":
//
//     ROOM_BUTTON_STAND_IN(SolitaireLeague, IsLeagueOn)  // bool IsLeagueOn()
//
using RoomButtonStandIns = Registrations<bool (*)()>;
RoomButtonStandIns& GetRoomButtonStandIns();

#define ROOM_BUTTON_STAND_IN(Name, isThere) \
    static const bool isRoomButtonStandIn##Name = GetRoomButtonStandIns().Add(RoomButtonStandInOrder::Name, &isThere);
