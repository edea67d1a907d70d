#include "Services/Store/TestStore.h"

#include "Services/Store/ProductCatalogue.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Log.h"
#include "Utility/Time/DeviceClock.h"

#include <algorithm>
#include <csignal>
#include <functional>

namespace {
// A purchase as the store remembers it, independent of the player's save.
struct Sale {
    std::string id, productId;
    int64_t paidAt = 0;  // on the device's clock; in the future while the payment is pending
    bool isTold = false;       // the game was told that it is paid
    RECORD(Sale, id, productId, paidAt, isTold)

    bool IsPaid() const { return isTold || paidAt <= DeviceClock::UtcNow(); }  // stays true if the device's clock is set back
    StoreTransaction Describe() const {
        return {.Id = id, .State = IsPaid() ? TransactionState::Purchased : TransactionState::Deferred, .ProductId = productId};
    }
};

struct Ledger {
    int64_t lastNumber = 0;
    double takings = 0;       // in dollars, including pending payments
    std::vector<Sale> sales;  // purchases that aren't finished yet
    RECORD(Ledger, lastNumber, takings, sales)

    static Ledger Read() {
        auto text = FileUtils::ReadFromFile(TestStore::File);
        return text ? FromJson<Ledger>(*text) : Ledger();
    }
    void Write() const { FileUtils::WriteToFile(FileUtils::DataFolder(), TestStore::File, ToJson(*this)); }
};

// Adds a purchase to the file in which the store remembers it. Returns false if the file can't be read or written.
bool SaveSale(Sale& sale, int64_t millisUntilPaid, double dollars) {
    return Guard("the test store's memory", [&] {
        auto ledger = Ledger::Read();
        ++ledger.lastNumber;
        sale.id = Compose("test-", DeviceClock::UtcNow(), '-', ledger.lastNumber);
        sale.paidAt = DeviceClock::UtcNow() + millisUntilPaid;
        ledger.takings += dollars;
        ledger.sales.push_back(sale);
        ledger.Write();
    });
}

bool IsForSetUp(const StoreOrder& order) { return order.answer == StoreAnswer::Closed; }

void Kill() { std::raise(SIGKILL); }

std::unique_ptr<IStore>& Current() {
    static auto& store = *new std::unique_ptr<IStore>;
    if (!store)
        store = std::make_unique<TestStore>();
    return store;
}
}  // namespace

IStore& IStore::Instance() { return *Current(); }
void IStore::Use(std::unique_ptr<IStore> store) { Current() = std::move(store); }

TestStore& TestStore::Instance() { return dynamic_cast<TestStore&>(IStore::Instance()); }

void TestStore::SetUp() { StartRoutine(Open(_answers.UseFirst(IsForSetUp))); }

// Opens the store, or fails if a test has ordered that. Tells the game the products and their prices.
Routine TestStore::Open(StoreOrder order) {
    co_await NextFrame();
    co_await RealSeconds(order.delay);

    StoreSetUp answer{.isDone = order.answer != StoreAnswer::Closed};
    if (answer.isDone) {
        for (auto& product : ProductCatalogue::Instance().Products) {
            auto price = Compose(product.baseValueInDollars);
            answer.products.push_back(
                {product.PlatformId, product.Id, product.baseValueInDollars, "USD", "$" + price, product.baseValueInDollars});
        }
        _latePayments.Stop();
        _latePayments = StartRoutine(ReportLatePayments());  // for purchases of earlier runs of the game
    } else {
        answer.error = {1, "The test store is closed.", "test"};
    }
    SetUpComplete.Raise(answer);
}

void TestStore::Buy(const StoreProduct& product) { StartRoutine(Sell(product, _answers.UseFirst(std::not_fn(IsForSetUp)))); }

// Sells a product without real money, and reports the result to the game. The order says what happens: the player can cancel, the store can
// refuse or never answer, or the payment can come later (a pending purchase). For tests, an order can also kill the game in the middle.
Routine TestStore::Sell(StoreProduct product, StoreOrder order) {
    co_await NextFrame();
    if (order.answer == StoreAnswer::Ask) {
        bool hasAgreed = true;
        if (AskPlayer)
            hasAgreed = co_await AskPlayer(product);
        order.answer = hasAgreed ? StoreAnswer::Bought : StoreAnswer::Cancelled;
    }
    bool isPending = order.answer == StoreAnswer::Pending;
    if (!isPending)
        co_await RealSeconds(order.delay);
    if (order.answer == StoreAnswer::Silent)
        co_return;

    Sale sale{.productId = product.PlatformId, .isTold = !isPending};  // if false, ReportLatePayments reports the payment later
    int64_t millisUntilPaid = isPending ? static_cast<int64_t>(order.delay * 1000) + 1 : 0;  // never 0 for a pending purchase
    bool isCancelled = order.answer == StoreAnswer::Cancelled;
    bool isAccepted = !isCancelled && order.answer != StoreAnswer::Refused;
    bool isSold = isAccepted && SaveSale(sale, millisUntilPaid, product.BaseValueInDollars);
    if (!isSold) {
        ReportTransaction(
            {.State = TransactionState::Failed,
             .ProductId = product.PlatformId,
             .Error = {isCancelled ? 2 : 3, isCancelled ? "The player has cancelled." : "The purchase was refused.", "test"}});
        co_return;
    }

    if (order.kill == StoreKill::Paid)
        Kill();  // after the restart, the game finds the purchase with FindUnfinished()
    _killsAtFinish = order.kill == StoreKill::Granted;  // kills the game later, when the player has got the product
    auto transaction = sale.Describe();
    if (isPending) {
        transaction.State = TransactionState::Deferred;
        _latePayments.Stop();
        _latePayments = StartRoutine(ReportLatePayments());
    }
    ReportTransaction(std::move(transaction));
}

// Waits until a pending purchase is paid, reports that to the game, and continues with the next one. If a purchase was paid while the game
// wasn't running, reports it at once.
Routine TestStore::ReportLatePayments() {
    while (true) {
        auto ledger = Ledger::Read();
        // Purchases that are already reported come last.
        auto isDueEarlier = [](auto& a, auto& b) { return std::pair(a.isTold, a.paidAt) < std::pair(b.isTold, b.paidAt); };
        auto next = std::min_element(ledger.sales.begin(), ledger.sales.end(), isDueEarlier);
        bool allAreReported = next == ledger.sales.end() || next->isTold;
        if (allAreReported)
            co_return;

        if (!next->IsPaid()) {
            co_await Until([sale = *next] { return sale.IsPaid(); });  // compares its time with the clock
            continue;  // read the file again: there may be new purchases
        }
        next->isTold = true;
        ledger.Write();
        ReportTransaction(next->Describe());
    }
}

double TestStore::TotalRevenue() const { return Ledger::Read().takings; }

std::vector<StoreTransaction> TestStore::FindUnfinished() {
    std::vector<StoreTransaction> transactions;
    for (auto& sale : Ledger::Read().sales)
        transactions.push_back(sale.Describe());
    return transactions;
}

void TestStore::Finish(const StoreTransaction& transaction) {
    if (_killsAtFinish)
        Kill();
    auto ledger = Ledger::Read();
    std::erase_if(ledger.sales, [&](auto& sale) { return sale.id == transaction.Id; });
    ledger.Write();
}
