#include "Features/CardGames/BlackJackModel.h"
#include "Model/Wallet/WalletData.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

// Takes a card, and stops if the sum is high enough.
static bool DealCard(SimulatedPlayer& player) {
    auto& game = BlackJackModel::Instance();
    if (!game.IsActive() || game.Currency() <= 0)
        return false;

    constexpr int SumToStopAt = 15;
    auto deal = game.Deal();
    if (deal.result.Status == BlackJackDealStatus::Continue && deal.result.Sum >= SumToStopAt)
        deal = game.CashOut();

    for (auto& milestone : deal.milestoneRewards)
        player.Receive(milestone.MilestoneRewards);
    return true;
}

VISIT(BlackJack, DealCard)
PROGRESS(BlackJack, data.Get<std::optional<BlackJackState>>(), Compose(ToJson(state), data.Get<WalletData>().BlackJackWallet.Amount))
