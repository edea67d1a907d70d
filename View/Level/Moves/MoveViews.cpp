#include "View/Level/Moves/MoveViews.h"

#include "GameMechanics/UserActions/CoverCardAction.h"
#include "GameMechanics/UserActions/DoughAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/UserActions/StockAction.h"

namespace {
template <class Move>
Move& MoveOf(Routine (*show)(Move&, LevelViewController&));

// Nothing when it is the view of another kind of move.
template <auto show>
std::optional<Routine> Try(BaseUserAction& move, LevelViewController& level) {
    using Move = std::remove_reference_t<decltype(MoveOf(show))>;
    if (auto* fits = dynamic_cast<Move*>(&move))
        return show(*fits, level);
    return std::nullopt;
}

using MoveView = std::optional<Routine> (*)(BaseUserAction& move, LevelViewController& level);
constexpr MoveView moveViews[] = {
    &Try<ShowCardPlay>, &Try<ShowDraw>,        &Try<ShowCardReturn>, &Try<ShowDrawReturn>,
    &Try<ShowCover>,    &Try<ShowCoverReturn>, &Try<ShowDough>,      &Try<ShowDoughReturn>,
};
}  // namespace

std::optional<Routine> MoveViews::Create(BaseUserAction& move, LevelViewController& level) {
    for (auto* show : moveViews)
        if (auto routine = show(move, level))
            return routine;
    return std::nullopt;
}
