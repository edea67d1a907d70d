// What developers change of purchases.

#include "Services/Store/Store.h"
#include "View/Debug/DebugCommand.h"

// What was paid and hasn't arrived is lost with them.
DEBUG_COMMAND(31, "Clear all transactions", [] {
    auto& store = IStore::Instance();
    for (auto& transaction : store.FindUnfinished())
        store.Finish(transaction);
})
