#pragma once

#include "Utility/Event.h"

#include <memory>
#include <string>

// A product that costs real money, with the data of the device's store. Settings and events use its PlatformId.
struct StoreProduct {
    std::string PlatformId;
    std::string Id;  // the id in the ProductCatalogue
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
    std::string ProductId;  // the PlatformId
    int32_t Quantity = 1;
    StoreError Error;  // only set if State is Failed
};

struct StoreSetUp {
    bool isDone = false;
    std::vector<StoreProduct> products;
    StoreError error;
};

// The app store of the device. All its events are raised on the main thread, and never inside the call that causes them.
class IStore {
public:
    virtual ~IStore() = default;

    virtual void SetUp() = 0;                           // raises SetUpComplete later
    virtual void Buy(const StoreProduct& product) = 0;  // raises TransactionsChanged: soon, after days, or never
    // Returns all purchases that are paid or pending and not finished yet, including those of earlier runs of the game.
    // Throws if the store can't tell.
    virtual std::vector<StoreTransaction> FindUnfinished() = 0;
    // Call this when the player has received the goods; the store may forget the purchase then.
    virtual void Finish(const StoreTransaction& transaction) = 0;
    // Shows the store's own dialog for a rating. Returns false if there is none; the game then opens its page in the store.
    virtual bool AskForReview() { return false; }

    Event<const StoreSetUp&> SetUpComplete{"store set up"};
    Event<const std::vector<StoreTransaction>&> TransactionsChanged{"transactions"};

    static IStore& Instance();  // the phone's implementation, or TestStore
    static void Use(std::unique_ptr<IStore> store);
};
