#pragma once

#include "Engine/Routines/Routine.h"
#include "Services/Store/Store.h"
#include "Utility/Orders.h"
#include "Utility/Record.h"

// What comes of the purchases to come, for tests and for trying out a bad day.
ENUM(StoreAnswer, uint8_t, Ask,  // the player
     Bought, Cancelled, Refused,
     Pending,  // paid later, whether the game runs or not
     Silent,
     Closed  // the store can't even be set up
)

// When the game is killed.
ENUM(StoreKill, uint8_t, Never,
     Paid,    // before it hears of it
     Granted  // before the store hears of it
)

struct StoreOrder {
    StoreAnswer answer = StoreAnswer::Ask;
    int32_t times = 1;  // below 0: until further notice
    double delay = 0;   // seconds until the answer, or until a pending purchase is paid
    StoreKill kill = StoreKill::Never;
    RECORD(StoreOrder, answer, times, delay, kill)
};

// The store of a device that has none. Nothing is paid, but it remembers like a real one what was bought and hasn't arrived.
class TestStore final : public IStore, public RoutineOwner {
public:
    static constexpr std::string_view File = "test-store.json";  // its memory, in the player's folder
    // Shows the player what is to be bought; whether it is. Everything is bought as long as there is no screen for it.
    static inline Answer<bool> (*AskPlayer)(StoreProduct product) = nullptr;

    static TestStore& Instance();  // throws when the device has a store of its own
    void Expect(StoreOrder order) { _orders.Add(order); }
    void ExpectNothing() { _orders.Clear(); }  // that was ordered until further notice
    double Takings() const;                    // dollars that were ever promised; without the game's help

    void SetUp() override;
    void Buy(const StoreProduct& product) override;
    std::vector<StoreTransaction> FindUnfinished() override;
    void Finish(const StoreTransaction& transaction) override;

private:
    Routine Open(StoreOrder order);
    Routine Sell(StoreProduct product, StoreOrder order);
    Routine WaitForMoney();
    void Tell(StoreTransaction transaction) { TransactionsChanged.Raise({std::move(transaction)}); }

    Orders<StoreOrder> _orders;
    RunningRoutine _waitForMoney;
    bool _killsAtFinish = false;
};
