#include "Features/Market/MarketModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"

// A simulated player looks at the market, and buys the first item that is sold for coins and that the player agrees to pay for.
static bool BuySomething(SimulatedPlayer& player) {
    auto& market = MarketModel::Instance();
    bool isOpen = market.Show();  // only asks, and shows nothing
    if (!isOpen)
        return false;

    market.OnShown();  // the player has seen the market
    for (auto* tier : market.CurrentTemplate()->Tiers())
        for (auto& item : *tier)
            if (item.coins > 0 && market.GetAvailable(item) > 0 && player.AgreesToPay(item.coins)) {
                player.Receive({market.BuyForCoins(item)});
                return true;
            }
    return false;
}

VISIT(Market, BuySomething)
PROGRESS(Market, data.Get<std::optional<Market>>(), ToJson(state.boughtOffers))
