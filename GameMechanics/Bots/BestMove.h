#pragma once

#include "GameMechanics/UserActions/BaseCardAction.h"

using CardActions = List<BaseCardAction*, 16>;

// Finds the cards that can be played now and chooses one of them. Used for hints, by automatic players and by solvers.
struct BestMove {
    BaseCardAction* action = nullptr;  // null if no card can be played
    CardActions alternatives;          // all candidates, including the chosen one; GetBestCardAction() sorts them, the best first

    static void GetAvailableActions(SolitaireEngine& engine, CardActions& actions);
    // Chooses the card that starts the longest run of neighbouring ranks, weighted by what the run uncovers.
    static BestMove GetBestCardAction(SolitaireEngine& engine, const CardActions& actions);
    static BestMove GetRandomCardAction(SolitaireEngine& engine, const CardActions& actions);
    // Chooses the card that a copter would take: prefers cards that fit few others and that cover other cards.
    static BestMove GetPropellerLikeCardAction(SolitaireEngine& engine, const CardActions& actions);
    // Chooses the card that starts the longest run among the cards that are open now. If several runs are equally long, chooses the
    // one that uncovers most. Tries the runs with real moves and undoes them, so it respects all rules. Don't use it for a level that
    // is on the screen: it destroys the objects that the tried moves have created.
    static BestMove GetPlannedCardAction(SolitaireEngine& engine, const CardActions& actions);
};
