#include "Model/Payments/PaymentResolverManager.h"

#include "Utility/Guard.h"

#include <map>

static std::map<int, IPaymentResolver& (*)()>& Resolvers() {
    static auto& resolvers = *new std::map<int, IPaymentResolver& (*)()>;
    return resolvers;
}

bool PaymentResolverManager::Enter(int place, IPaymentResolver& (*instance)()) { return Resolvers().emplace(place, instance).second; }

bool PaymentResolverManager::ResolvePayments(const StoreTransaction& transaction, Rewards& rewards) {
    for (auto& [place, instance] : Resolvers()) {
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
    for (auto& [place, instance] : Resolvers())
        if (Guard("what a purchase promises", [&] { promise = instance().FindPromise(productId); }) && promise)
            return promise;
    return std::nullopt;
}

void PaymentResolverManager::Grant(Rewards& rewards, RewardSource source) {
    _hasBegun = true;
    for (auto& reward : rewards)
        Guard("a bought reward", [&] { reward.Assign(source); });
}
