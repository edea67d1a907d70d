#pragma once

#include "Engine/Routines/Routine.h"

#include <optional>
#include <typeinfo>

class BaseUserAction;
class LevelViewController;

// Finds the routine that shows a move. Such a routine reads the results of the move's logic, and doesn't change the level itself. Register
// it below its definition:
//
//     MOVE_VIEW(DoughAction, ShowDough)
//
// A move without a routine of its own is shown like its base class. If the base class has no routine either, nothing is shown.
class MoveViews {
public:
    static std::optional<Routine> Create(BaseUserAction& move, LevelViewController& level);

    struct Kind {
        const std::type_info* type;
        bool (*fits)(BaseUserAction& move);
        Routine (*show)(BaseUserAction& move, LevelViewController& level);
    };
    static bool Add(const Kind& kind);

    template <class Move, Routine (*show)(Move&, LevelViewController&)>
    static bool Add() {
        return Add({&typeid(Move), [](BaseUserAction& move) { return dynamic_cast<Move*>(&move) != nullptr; },
                    [](BaseUserAction& move, LevelViewController& level) { return show(static_cast<Move&>(move), level); }});
    }
};

#define MOVE_VIEW(Move, show) static const bool is##show##Known = MoveViews::Add<Move, &show>();
