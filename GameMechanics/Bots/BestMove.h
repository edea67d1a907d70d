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
    // Chooses as a copter would: a card that the player can hardly use in a run, and that covers others.
    static BestMove GetPropellerLikeCardAction(SolitaireEngine& engine, const CardActions& actions);
    // Chooses the card that starts the longest run among the cards that are open now; of several, the one that uncovers most. Tries
    // the runs with real moves and undoes them, so it respects all rules. Don't use it for a level that is on the screen: it destroys
    // the objects that the tried moves have created.
    static BestMove GetPlannedCardAction(SolitaireEngine& engine, const CardActions& actions);
};
