#pragma once

#include "Engine/Routines/Routine.h"
#include "Services/Store/Store.h"
#include "Utility/ScriptedAnswers.h"
#include "Utility/Record.h"

// The outcome of the next purchases, for tests and for trying out failures.
ENUM(StoreAnswer, uint8_t, Ask,  // asks the player
     Bought, Cancelled, Refused,
     Pending,  // paid later, even if the game isn't running then
     Silent,
     Closed  // SetUp() fails
)

// The point of a purchase at which the game is killed. For tests.
ENUM(StoreKill, uint8_t, Never,
     Paid,    // after the payment, before the game knows about it
     Granted  // when the player has the goods, before the store knows about it
)

struct StoreOrder {
    StoreAnswer answer = StoreAnswer::Ask;
    int32_t times = 1;  // number of purchases with this order; negative for all of them from now on
    double delay = 0;   // seconds until the answer, or until a pending purchase is paid
    StoreKill kill = StoreKill::Never;
    RECORD(StoreOrder, answer, times, delay, kill)
};

// Replaces the store on a device that has none. No money is paid, but like a real store it remembers the purchases that aren't finished.
class TestStore final : public IStore, public RoutineOwner {
public:
    static constexpr std::string_view File = "test-store.json";  // in the player's folder
    // Asks the player whether to buy the product. While this is null, every purchase succeeds.
    static inline Answer<bool> (*AskPlayer)(StoreProduct product) = nullptr;

    static TestStore& Instance();  // throws if the device has a real store
    void AddAnswer(StoreOrder order) { _answers.Add(order); }
    void ClearAnswers() { _answers.Clear(); }  // removes all orders
    double TotalRevenue() const;               // total of all purchases in dollars; independent of what the game has counted

    void SetUp() override;
    void Buy(const StoreProduct& product) override;
    std::vector<StoreTransaction> FindUnfinished() override;
    void Finish(const StoreTransaction& transaction) override;

private:
    Routine Open(StoreOrder order);
    Routine Sell(StoreProduct product, StoreOrder order);
    Routine ReportLatePayments();
    void ReportTransaction(StoreTransaction transaction) { TransactionsChanged.Raise({std::move(transaction)}); }

    ScriptedAnswers<StoreOrder> _answers;
    RunningRoutine _latePayments;
    bool _killsAtFinish = false;  // Finish() kills the game, see StoreKill::Granted
};
