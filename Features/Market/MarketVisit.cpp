#include "Features/Market/MarketModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"

static bool BuySomething(SimulatedPlayer& player) {
    auto& market = MarketModel::Instance();
    if (!market.Show())
        return false;

    market.OnShown();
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
