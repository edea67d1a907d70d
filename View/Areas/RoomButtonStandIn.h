#pragma once

#include "Utility/Registrations.h"

// The buttons that the home screen can show instead of the button that opens build mode. If several of them could be shown, the home screen
// shows the first one in this list.
enum class RoomButtonStandInOrder { SolitaireLeague };

// Register each of these buttons at the end of its .cpp, with a function that returns whether the button should be shown now. The button's
// template has the same name, "UI/HomeScreen/Buttons/SolitaireLeague":
//
//     ROOM_BUTTON_STAND_IN(SolitaireLeague, IsLeagueOn)  // bool IsLeagueOn()
//
using RoomButtonStandIns = Registrations<bool (*)()>;
RoomButtonStandIns& GetRoomButtonStandIns();

#define ROOM_BUTTON_STAND_IN(Name, shouldShow) \
    static const bool isRoomButtonStandIn##Name = GetRoomButtonStandIns().Add(RoomButtonStandInOrder::Name, &shouldShow);
