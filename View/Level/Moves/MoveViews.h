#pragma once

#include "Engine/Routines/Routine.h"

#include <optional>

class BaseUserAction;
class LevelViewController;

// How moves look: one function a move, found by its class. They read what the move's logic has left behind and change
// nothing in the level. A move without one shows nothing.
class MoveViews {
public:
    static std::optional<Routine> Create(BaseUserAction& move, LevelViewController& level);
};

class CoverCardAction;
class DoughAction;
class DoughUndoCardAction;
class PlayRegularCardAction;
class ReturnCardToStock;
class ReturnCardToTable;
class StockAction;
class UndoCardCoverAction;

Routine ShowCardPlay(PlayRegularCardAction& move, LevelViewController& level);
Routine ShowCardReturn(ReturnCardToTable& move, LevelViewController& level);
Routine ShowDraw(StockAction& move, LevelViewController& level);
Routine ShowDrawReturn(ReturnCardToStock& move, LevelViewController& level);
Routine ShowCover(CoverCardAction& move, LevelViewController& level);
Routine ShowCoverReturn(UndoCardCoverAction& move, LevelViewController& level);
Routine ShowDough(DoughAction& move, LevelViewController& level);
Routine ShowDoughReturn(DoughUndoCardAction& move, LevelViewController& level);
