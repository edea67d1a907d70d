#include "Model/Payments/PaymentResolverManager.h"

#include "Engine/Routines/Routine.h"
#include "Records/Rewards/RewardSource.h"
#include "Utility/ByPlace.h"
#include "Utility/Guard.h"

#include <utility>

RECORD_MEMBERS(PurchasePromise, rewards, source, eventId)

static auto& Resolvers() {
    static auto& resolvers = *new ByPlace<IPaymentResolver& (*)()>("payment resolvers");
    return resolvers;
}

bool PaymentResolverManager::Enter(int place, const char* name, IPaymentResolver& (*instance)()) {
    return Resolvers().Enter(place, name, instance);
}

bool PaymentResolverManager::ResolvePayments(const StoreTransaction& transaction, Rewards& rewards) {
    _promised = std::exchange(rewards, {});
    Finally done([] { _promised.clear(); });
    for (auto& [place, name, instance] : Resolvers()) {
        bool isTaken = false;
        _hasBegun = false;
        Guard("resolving a payment", [&] { isTaken = instance().TryResolve(transaction, rewards); });
        if (isTaken || _hasBegun)
            return true;
    }
    return false;
}

std::optional<PurchasePromise> PaymentResolverManager::FindPromise(std::string_view productId) {
    std::optional<PurchasePromise> promise;
    for (auto& [place, name, instance] : Resolvers())
        if (Guard("what a purchase promises", [&] { promise = instance().FindPromise(productId); }) && promise)
            return promise;
    return std::nullopt;
}

void PaymentResolverManager::Grant(Rewards& rewards, RewardSource source) {
    _hasBegun = true;
    if (!_promised.empty())
        rewards = std::exchange(_promised, {});
    for (auto& reward : rewards)
        Guard("a bought reward", [&] { reward.Assign(source); });
}
