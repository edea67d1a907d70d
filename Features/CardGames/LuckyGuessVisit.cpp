#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Model/Wallet/WalletData.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

// Makes the more probable guess: a low card is followed by a higher one, and a high card by a lower one.
static bool Guess(SimulatedPlayer& player) {
    auto& game = LuckyGuessEventModel::Instance();
    if (!game.IsActive() || game.Currency() <= 0)
        return false;

    constexpr int MiddleRank = 7;
    bool isLowCard = game.State()->TopCard.Rank < MiddleRank;
    auto result = game.Simulate(isLowCard ? LuckyGuessTake::Higher : LuckyGuessTake::Lower);
    player.Receive(result.milestoneRewards);
    return true;
}

VISIT(LuckyGuess, Guess)
PROGRESS(LuckyGuess, data.Get<std::optional<LuckyGuessState>>(), Compose(ToJson(state), data.Get<WalletData>().LuckyGuessWallet.Amount))
