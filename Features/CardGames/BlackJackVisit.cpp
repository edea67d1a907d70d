#include "Features/CardGames/BlackJackModel.h"
#include "Model/Wallet/WalletData.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

static bool Draw(SimulatedPlayer& player) {
    constexpr int Enough = 15;
    auto& game = BlackJackModel::Instance();
    if (!game.IsActive() || game.Currency() <= 0)
        return false;
    auto played = game.Deal();
    if (played.result.Status == BlackJackDealStatus::Continue && played.result.Sum >= Enough)
        played = game.CashOut();
    for (auto& milestone : played.milestoneRewards)
        player.Receive(milestone.MilestoneRewards);
    return true;
}

VISIT(BlackJack, Draw)
PROGRESS(BlackJack, data.Get<std::optional<BlackJackState>>(), Compose(ToJson(state), data.Get<WalletData>().BlackJackWallet.Amount))
