#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Store/Store.h"

#include <optional>

enum class RewardSource : int32_t;

// What somebody is to get who buys it now.
struct PurchasePromise {
    std::vector<Reward> rewards;
    RewardSource source{};
    int64_t eventId = 0;  // of the event that sells it: the next one may have other things behind the same product
    RECORD_IN_SOURCE

    // Not saved:
    bool waitsForNext = false;  // paid late it isn't lost either, but buys the same of the next event
    int left = 1;               // the player may have so many more, with those whose payment is on its way
};

// A model that sells something for real money. It enters itself at the end of its .cpp; of several the first in this order is
// asked first:
//
//     PAYMENT_RESOLVER(PiggyBankModel, 7)
//
class IPaymentResolver {
public:
    // Whether the product is one that it sells right now; then the player has got it all by the time this returns. What screens
    // should present goes into the list.
    virtual bool TryResolve(const StoreTransaction& transaction, Rewards& rewards) = 0;
    // The same, for a purchase that begins: should the offer be gone when it is paid, the player gets this. Nothing for what
    // it doesn't sell.
    virtual std::optional<PurchasePromise> FindPromise(std::string_view productId) const = 0;

protected:
    ~IPaymentResolver() = default;
};

// Asks those models in their order.
class PaymentResolverManager {
public:
    // Whether one of them has taken the purchase. The list says what was promised when it began, if anybody knows, and then what
    // the player has got.
    static bool ResolvePayments(const StoreTransaction& transaction, Rewards& rewards);
    static std::optional<PurchasePromise> FindPromise(std::string_view productId);

    // For the models: gives all of it, though one may fail. From then on the purchase counts as taken, whatever happens. Should the
    // offer have changed since the purchase began, what was promised takes the place of what it brings now.
    static void Grant(Rewards& rewards, RewardSource source);

    static bool Enter(int place, const char* name, IPaymentResolver& (*instance)());

private:
    static inline bool _hasBegun = false;
    static inline Rewards _promised;  // with the purchase that is being resolved
};

#define PAYMENT_RESOLVER(Class, place)          \
    static const bool resolvesPayments##Class = \
        PaymentResolverManager::Enter(place, #Class, []() -> IPaymentResolver& { return Class::Instance(); });
