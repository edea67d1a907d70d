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
    // What a copter would take: a card that is of no use in a row, and on which others wait.
    static BestMove GetPropellerLikeCardAction(SolitaireEngine& engine, const CardActions& actions);
    // The beginning of the longest run among the cards that lie open now; of several, of the one that frees most. Tries the
    // runs with real moves and takes them back, so it knows whatever the rules know. Not for a level that is on the screen:
    // what the moves have made is given back.
    static BestMove GetPlannedCardAction(SolitaireEngine& engine, const CardActions& actions);
};
