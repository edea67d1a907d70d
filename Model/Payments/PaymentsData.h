#pragma once

#include "Model/Payments/PaymentResolverManager.h"

struct PurchaseNote {
    std::string productId;
    std::string transactionId;  // once the store has named it
    PurchasePromise promise;
    RECORD(PurchaseNote, productId, transactionId, promise)
};

struct PaymentsData {
    std::vector<PurchaseNote> notes;   // of purchases that have begun, the newest last
    std::vector<std::string> granted;  // transactions, the last ones and those that the store hasn't forgotten yet
    RECORD(PaymentsData, notes, granted)

    // Of several for the same product the newest one, unless one names the transaction.
    PurchaseNote* FindNote(std::string_view productId, std::string_view transactionId);
    void Forget(PurchaseNote* note);
    bool IsGranted(std::string_view transactionId) const;
};
