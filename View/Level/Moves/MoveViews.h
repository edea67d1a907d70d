#pragma once

#include "Engine/Routines/Routine.h"

#include <optional>
#include <typeinfo>

class BaseUserAction;
class LevelViewController;

// How moves look: a routine for each class of moves, which reads what the move's logic has left behind and changes nothing
// in the level. It enters itself below its definition:
//
//     MOVE_VIEW(DoughAction, ShowDough)
//
// A move without one looks like the class that it derives from, or shows nothing.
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
