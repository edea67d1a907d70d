#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Model/Wallet/WalletData.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

static bool Guess(SimulatedPlayer& player) {
    constexpr int MiddleRank = 7;
    auto& game = LuckyGuessEventModel::Instance();
    if (!game.IsActive() || game.Currency() <= 0)
        return false;
    player.Receive(
        game.Simulate(game.State()->TopCard.Rank < MiddleRank ? LuckyGuessTake::Higher : LuckyGuessTake::Lower).milestoneRewards);
    return true;
}

VISIT(LuckyGuess, Guess)
PROGRESS(LuckyGuess, data.Get<std::optional<LuckyGuessState>>(), Compose(ToJson(state), data.Get<WalletData>().LuckyGuessWallet.Amount))
