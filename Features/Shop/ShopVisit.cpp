#include "Model/Payments/PaymentModel.h"
#include "Players/Visit.h"
#include "Utility/Time/Millis.h"

// Now and then, buys any product that is sold for real money. The store's answer is random.
static bool BuyAnything(Guest& guest) {
    constexpr int VisitsBetween = 20, LongestDelay = 3 * Millis::Day / 1000;
    static const std::vector answers = {StoreAnswer::Bought, StoreAnswer::Bought,  StoreAnswer::Bought,   StoreAnswer::Pending,
                                        StoreAnswer::Silent, StoreAnswer::Refused, StoreAnswer::Cancelled};
    if (guest.random.Range(0, VisitsBetween) > 0)
        return false;
    auto products = PaymentModel::Instance().AvailableProducts;
    guest.random.KilnShuffle(products);
    for (auto& product : products)
        if (PaymentResolverManager::FindPromise(product.PlatformId) &&
            guest.Buys(product.PlatformId,
                       {.answer = guest.random.Pick(answers), .delay = static_cast<double>(guest.random.Range(0, LongestDelay))}))
            break;
    return false;
}

VISIT(Store, BuyAnything)
