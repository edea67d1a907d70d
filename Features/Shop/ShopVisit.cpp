#include "Model/Payments/PaymentModel.h"
#include "Players/Visit.h"
#include "Utility/Time/Millis.h"

// Now and then, a simulated player buys any product that is sold for real money. The store's answer is random. Always returns false, which
// means that the player has finished with the shop: one purchase is enough for each visit to the home screen.
static bool BuyRandomProduct(SimulatedPlayer& player) {
    constexpr int VisitsBetweenPurchases = 20;
    if (player.random.Range(0, VisitsBetweenPurchases) > 0)
        return false;

    constexpr int MaxDelaySeconds = 3 * Millis::Day / 1000;
    static const std::vector answers = {StoreAnswer::Bought, StoreAnswer::Bought,  StoreAnswer::Bought,   StoreAnswer::Pending,
                                        StoreAnswer::Silent, StoreAnswer::Refused, StoreAnswer::Cancelled};
    auto products = PaymentModel::Instance().AvailableProducts;
    player.random.KilnShuffle(products);  // every order is equally likely, unlike with Shuffle()
    for (auto& product : products) {
        bool isForSale = PaymentResolverManager::FindPurchasePromise(product.PlatformId).has_value();
        if (!isForSale)
            continue;

        StoreOrder order{.answer = player.random.Pick(answers), .delay = static_cast<double>(player.random.Range(0, MaxDelaySeconds))};
        bool hasBought = player.TryToBuy(product.PlatformId, order);
        if (hasBought)
            break;
    }
    return false;
}

VISIT(Store, BuyRandomProduct)
