#pragma once

#include "Utility/ByPlace.h"

// What home shows in place of the button to build mode, for as long as it asks for that. Of several the first has its way. It enters
// itself at the end of its .cpp, and its template is called after it, "UI/HomeScreen/Buttons/SolitaireLeague":
//
//     ROOM_BUTTON_STAND_IN(SolitaireLeague, 1, IsLeagueOn)  // bool IsLeagueOn()
//
using RoomButtonStandIns = ByPlace<bool (*)()>;
RoomButtonStandIns& GetRoomButtonStandIns();

#define ROOM_BUTTON_STAND_IN(Name, place, isThere) \
    static const bool isRoomButtonStandIn##Name = GetRoomButtonStandIns().Enter(place, #Name, &isThere);
