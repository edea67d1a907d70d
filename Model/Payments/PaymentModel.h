#pragma once

#include "Engine/Routines/Routine.h"
#include "Model/Payments/PaymentResolverManager.h"

enum class PaymentReason : int32_t;
struct ProductDefinition;

// Handles purchases for real money. A purchase is started in the store, paid, given to the model that sells the product, saved, and only
// then finished in the store. So the player gets the product exactly once, even if the game is killed at any point. A paid purchase that
// no model accepts yet stays open in the store, and is tried again after each login and sync.
class PaymentModel : public RoutineOwner {
public:
    static PaymentModel& Instance();

    std::vector<StoreProduct> AvailableProducts;
    bool InitializedStore = false;

    Event<const StoreTransaction&, const Rewards&> OnSuccess{"payment success"};
    Event<const StoreTransaction&> OnFailed{"payment failed"};
    Event<const StoreTransaction&> OnDelayed{"payment delayed"};       // not paid yet, or no model accepts it yet
    Event<const StoreTransaction&> OnFirstPurchase{"first purchase"};  // raised after OnSuccess of the same purchase
    Event<> StoreInitialized{"store initialized"};

    void Initialize();  // called before each login; starts the store again
    void OnDocumentLoaded();  // called when the login has found the player's document
    void OnLogin();     // called after the sync of the login, even if that has failed
    void OnSynced();    // called after each successful sync of the events
    void GrantOwedPurchases();     // gives purchases from a replaced game of this player (see OtherGame.h)

    // The store knows the device, but not which player uses it. So a new player on this device takes over the notes about
    // started and granted purchases.
    static constexpr std::string_view PreviousGameKey = "PurchasesOfLeftGame";
    static void SaveForNextGame();

    void BuyProduct(const StoreProduct& product, PaymentReason reason);
    // Returns the purchases of this product that the player hasn't got yet. Asks only the store, so a purchase that the store has
    // forgotten can be made again.
    static std::vector<StoreTransaction> FindPendingPurchases(std::string_view productId);
    const StoreProduct* GetByProductId(std::string_view productId) const;  // takes the store's id; null before the store is ready
    static const ProductDefinition* FindDefinedProduct(std::string_view productId);
    static bool HadAnyPurchases();

    // A screen that shows the rewards of a purchase calls MarkSeen while the purchase is being granted. All other rewards, for example
    // of a late payment, wait until the player is at home and no popup is open.
    void MarkSeen() { _isSeen = true; }
    bool IsSeen() const { return _isSeen; }
    bool HasUnseenRewards() const { return !_unseenRewards.empty(); }
    Rewards TakeUnseenRewards() { return Reward::MergeRewards(std::exchange(_unseenRewards, {})); }

private:
    PaymentModel() = default;
    void OnStoreSetUp(const StoreSetUp& answer);
    void OnTransactionsChanged(const std::vector<StoreTransaction>& transactions);
    void OnTransactionChanged(const StoreTransaction& transaction);
    void OnTransactionFailed(const StoreTransaction& transaction);
    void ProcessUnfinished();
    static void ForgetOldGrantedIds(const std::vector<StoreTransaction>& unfinished);
    void Process(const StoreTransaction& transaction);
    static bool IsOfPastEvent(const StoreTransaction& transaction);
    bool GrantPromisedRewards(const StoreTransaction& transaction, Rewards& rewards);
    double RecordRevenue(const StoreTransaction& transaction);
    void Finish(const StoreTransaction& transaction);
    void ReportFirstPurchase(const StoreTransaction& transaction, double baseValue);

    bool _fullLoginDone = false, _hasSynced = false, _loggedException = false, _isSeen = false;
    Rewards _unseenRewards;
    std::vector<std::string> _grantedSinceLogin;  // ids of transactions that were granted since the login
    std::vector<std::string> _startedSinceLogin;  // ids of products whose purchase was started since the login
    RunningRoutine _nextSetUp;
};
