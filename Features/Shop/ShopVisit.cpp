#include "Model/Payments/PaymentModel.h"
#include "Players/Visit.h"
#include "Utility/Time/Millis.h"

// Now and then, buys any product that is sold for real money. The store's answer is random.
static bool BuyAnything(SimulatedPlayer& player) {
    constexpr int VisitsBetween = 20, LongestDelay = 3 * Millis::Day / 1000;
    static const std::vector answers = {StoreAnswer::Bought, StoreAnswer::Bought,  StoreAnswer::Bought,   StoreAnswer::Pending,
                                        StoreAnswer::Silent, StoreAnswer::Refused, StoreAnswer::Cancelled};
    if (player.random.Range(0, VisitsBetween) > 0)
        return false;
    auto products = PaymentModel::Instance().AvailableProducts;
    player.random.KilnShuffle(products);
    for (auto& product : products)
        if (PaymentResolverManager::FindPromise(product.PlatformId) &&
            player.Buys(product.PlatformId,
                        {.answer = player.random.Pick(answers), .delay = static_cast<double>(player.random.Range(0, LongestDelay))}))
            break;
    return false;
}

VISIT(Store, BuyAnything)
