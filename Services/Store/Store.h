#pragma once

#include "Utility/Event.h"

#include <memory>
#include <string>

// What costs real money, as the device's store knows it. It has two ids: settings and events name the store's.
struct StoreProduct {
    std::string PlatformId;
    std::string Id;  // in the ProductCatalogue
    double price = 0;
    std::string currencyCode, localizedPrice;
    double BaseValueInDollars = 0;
};

enum class TransactionState : uint8_t { Purchasing, Purchased, Failed, Restored, Deferred, Refunded, Unknown };

struct StoreError {
    int32_t code = 0;
    std::string description, domain;
};

struct StoreTransaction {
    std::string Id;
    TransactionState State = TransactionState::Unknown;
    std::string ProductId;  // the store's
    int32_t Quantity = 1;
    StoreError Error;  // when it failed
};

struct StoreSetUp {
    bool isDone = false;
    std::vector<StoreProduct> products;
    StoreError error;
};

// The device's store. Everything is heard on the main thread, and never inside the call that asks for it.
class IStore {
public:
    virtual ~IStore() = default;

    virtual void SetUp() = 0;                         // answers with SetUpComplete
    virtual void Buy(const StoreProduct& product) = 0;  // answers with TransactionsChanged: soon, after days, or never
    // What was paid, or will be, and hasn't been finished yet. Also of earlier runs. Throws when the store can't say.
    virtual std::vector<StoreTransaction> FindUnfinished() = 0;
    virtual void Finish(const StoreTransaction& transaction) = 0;  // the player has it: the store may forget it
    // Its own question for a few stars. False: it has none, but there is always its page.
    virtual bool AskForReview() { return false; }

    Event<const StoreSetUp&> SetUpComplete{"store set up"};
    Event<const std::vector<StoreTransaction>&> TransactionsChanged{"transactions"};

    static IStore& Instance();  // a phone's, or a TestStore
    static void Use(std::unique_ptr<IStore> store);
};
