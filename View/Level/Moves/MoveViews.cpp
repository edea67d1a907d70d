#include "View/Level/Moves/MoveViews.h"

#include "GameMechanics/UserActions/CoverCardAction.h"
#include "GameMechanics/UserActions/DoughAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/UserActions/StockAction.h"

namespace {
struct MoveView {
    template <class Move>
    MoveView(Routine (*show)(Move&, LevelViewController&)) : _show(reinterpret_cast<void (*)()>(show)) {
        _start = [](void (*show)(), BaseUserAction& move, LevelViewController& level) -> std::optional<Routine> {
            if (auto* fits = dynamic_cast<Move*>(&move))
                return reinterpret_cast<Routine (*)(Move&, LevelViewController&)>(show)(*fits, level);
            return std::nullopt;
        };
    }
    std::optional<Routine> TryStart(BaseUserAction& move, LevelViewController& level) const { return _start(_show, move, level); }

private:
    void (*_show)();
    std::optional<Routine> (*_start)(void (*show)(), BaseUserAction& move, LevelViewController& level);
};

const MoveView moveViews[] = {
    &ShowCardPlay, &ShowDraw, &ShowCardReturn, &ShowDrawReturn,
    &ShowCover, &ShowCoverReturn,
    &ShowDough, &ShowDoughReturn,
};
}  // namespace

std::optional<Routine> MoveViews::Create(BaseUserAction& move, LevelViewController& level) {
    for (auto& view : moveViews)
        if (auto routine = view.TryStart(move, level))
            return routine;
    return std::nullopt;
}
