#pragma once

#include "Model/Payments/PaymentResolverManager.h"

struct PurchaseNote {
    std::string productId;
    std::string transactionId;  // once the store has named it
    PurchasePromise promise;
    RECORD(PurchaseNote, productId, transactionId, promise)
};

struct PaidPurchase {
    std::string transactionId, productId;
    PurchasePromise brought;  // nothing: only the model that sells it can give it
    RECORD(PaidPurchase, transactionId, productId, brought)
};

struct PaymentsData {
    std::vector<PurchaseNote> notes;   // of purchases that have begun, the newest last
    std::vector<std::string> granted;  // transactions, the last ones and those that the store hasn't forgotten yet
    std::vector<PaidPurchase> paid;    // the last ones, should the player's game on another device go on without them
    std::vector<PaidPurchase> owed;    // which only such a game had; here they count as granted already
    RECORD(PaymentsData, notes, granted, paid, owed)

    // Of several for the same product the newest one, unless one names the transaction.
    PurchaseNote* FindNote(std::string_view productId, std::string_view transactionId);
    void Forget(PurchaseNote* note);
    bool IsGranted(std::string_view transactionId) const;
    void AddPaid(PaidPurchase purchase);
    void Inherit(const PaymentsData& other);  // of a game that ends
    // What the player's last game on this device knew. More than once changes nothing.
    void TakeOver(const PaymentsData& leftGame);
};
