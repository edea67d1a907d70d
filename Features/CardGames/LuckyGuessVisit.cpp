#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Players/EventVisit.h"

static bool Guess(EventGuest& guest) {
    constexpr int MiddleRank = 7;
    auto& game = LuckyGuessEventModel::Instance();
    if (!game.IsActive() || game.Currency() <= 0)
        return false;
    guest.Receive(game.Simulate(game.State()->TopCard.Rank < MiddleRank ? LuckyGuessTake::Higher : LuckyGuessTake::Lower).milestoneRewards);
    return true;
}

EVENT_VISIT(LuckyGuess, 7, Guess)
