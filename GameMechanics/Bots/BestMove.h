#pragma once

#include "GameMechanics/UserActions/BaseCardAction.h"

using CardActions = List<BaseCardAction*, 16>;

// Which cards can be played now, and which is best? Asked by hints, by whoever plays by itself, and by solvers.
struct BestMove {
    BaseCardAction* action = nullptr;  // none when nothing can be played
    CardActions alternatives;          // the best first, the chosen one among them

    static void GetAvailableActions(SolitaireEngine& engine, CardActions& actions);
    // The card from which the longest row of neighbours can be played, weighed by what it uncovers.
    static BestMove GetBestCardAction(SolitaireEngine& engine, const CardActions& actions);
    static BestMove GetRandomCardAction(SolitaireEngine& engine, const CardActions& actions);
};
