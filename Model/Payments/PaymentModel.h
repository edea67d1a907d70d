#pragma once

#include "Engine/Routines/Routine.h"
#include "Model/Payments/PaymentResolverManager.h"

enum class PaymentReason : int32_t;
struct ProductDefinition;

// The way of a purchase: asked of the store, paid, handed to the model that sells it, booked, and only then finished with the
// store. Each is granted exactly once, whenever the game ends: what has been granted is on the disk before the store hears of
// it. What nobody takes yet stays open and is offered again after each login and sync.
class PaymentModel : public RoutineOwner {
public:
    static PaymentModel& Instance();

    std::vector<StoreProduct> AvailableProducts;
    bool InitializedStore = false;

    Event<const StoreTransaction&, const Rewards&> OnSuccess{"payment success"};
    Event<const StoreTransaction&> OnFailed{"payment failed"};
    Event<const StoreTransaction&> OnDelayed{"payment delayed"};       // still to be paid, or paid and nobody takes it yet
    Event<const StoreTransaction&> OnFirstPurchase{"first purchase"};  // after its OnSuccess
    Event<> StoreInitialized{"store initialized"};

    void Initialize();  // begins anew, before each login
    void OnDocument();  // it is the player's own by now
    void OnLogin();     // the player is in, and the events have been synced or can't be
    void OnSynced();    // the events are as the server has them
    void PayOwed();     // what was bought in a game of another device that has ended

    // The store knows the device, not who plays there: what has been begun and granted is known to whoever plays next.
    static constexpr std::string_view LeftGameKey = "PurchasesOfLeftGame";
    static void KeepForNextGame();

    void BuyProduct(const StoreProduct& product, PaymentReason reason);
    // Purchases of it that haven't arrived yet. Only the store knows them: what it has forgotten may be bought again.
    static std::vector<StoreTransaction> FindOnTheWay(std::string_view productId);
    const StoreProduct* GetByProductId(std::string_view productId) const;  // by the store's id; null as long as there is no store
    static const ProductDefinition* FindDefinedProduct(std::string_view productId);
    static bool HadAnyPurchases();

    // Whoever shows what a purchase has brought says so, once it is paid. What nobody has shown, paid late say, waits until the
    // player is at home and nothing else is open.
    void MarkSeen() { _isSeen = true; }
    bool IsSeen() const { return _isSeen; }
    bool HasUnseen() const { return !_unseen.empty(); }
    Rewards TakeUnseen() { return Reward::MergeRewards(std::exchange(_unseen, {})); }

private:
    PaymentModel() = default;
    void OnStoreSetUp(const StoreSetUp& answer);
    void OnTransactionsChanged(const std::vector<StoreTransaction>& transactions);
    void OnTransactionFailed(const StoreTransaction& transaction);
    void ProcessUnfinished();
    static void ForgetFinished(const std::vector<StoreTransaction>& unfinished);
    void Process(const StoreTransaction& transaction);
    static bool IsOfPastEvent(const StoreTransaction& transaction);
    bool PayPromise(const StoreTransaction& transaction, Rewards& rewards);
    double Book(const StoreTransaction& transaction);
    void Finish(const StoreTransaction& transaction);
    void TellOfFirstPurchase(const StoreTransaction& transaction, double baseValue);

    bool _fullLoginDone = false, _hasSynced = false, _loggedException = false, _isSeen = false;
    Rewards _unseen;
    std::vector<std::string> _handled;  // ids, since the login
    std::vector<std::string> _started;  // products, since the login
    RunningRoutine _nextSetUp;
};
