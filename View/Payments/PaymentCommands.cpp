// Commands of the developers' menu that change purchases.

#include "Features/Shop/ShopModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Services/Store/Store.h"
#include "View/Debug/DebugCommand.h"

// Removes all unfinished purchases from the store. Products that were paid for but not delivered yet are lost.
DEBUG_COMMAND("Clear all transactions", [] {
    auto& store = IStore::Instance();
    for (auto& transaction : store.FindUnfinished())
        store.Finish(transaction);
})

static void ResetBoughtOffers() {
    UserData::Current->Get<ShopData>().boughtOffers.clear();
    ShopModel::Instance().SaveState();
}

DEBUG_COMMAND("Reset bought offers", ResetBoughtOffers)
DEBUG_COMMAND("Reset Purchase History", [] {
    WalletModel::Instance().Wallet().totalAmountSpent = 0;
    ResetBoughtOffers();
})
