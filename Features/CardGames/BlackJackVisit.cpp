#include "Features/CardGames/BlackJackModel.h"
#include "Players/EventVisit.h"

static bool Draw(EventGuest& guest) {
    constexpr int Enough = 15;
    auto& game = BlackJackModel::Instance();
    if (!game.IsActive() || game.Currency() <= 0)
        return false;
    auto played = game.Deal();
    if (played.result.Status == BlackJackDealStatus::Continue && played.result.Sum >= Enough)
        played = game.CashOut();
    for (auto& milestone : played.milestoneRewards)
        guest.Receive(milestone.MilestoneRewards);
    return true;
}

EVENT_VISIT(BlackJack, 10, Draw)
