#pragma once

#include "Model/Payments/PaymentResolverManager.h"

// A started purchase, with the rewards that were promised for it.
struct PurchaseNote {
    std::string productId;
    std::string transactionId;  // empty until the store has assigned one
    PurchasePromise promise;
    RECORD(PurchaseNote, productId, transactionId, promise)
};

struct PaidPurchase {
    std::string transactionId, productId;
    PurchasePromise brought;  // empty if only the model that sells the product can give it
    RECORD(PaidPurchase, transactionId, productId, brought)
};

// The saved notes about purchases, which ensure that the player gets each purchase exactly once.
struct PaymentsData {
    std::vector<PurchaseNote> notes;   // started purchases, the newest last
    std::vector<std::string> granted;  // ids of granted transactions: the last ones, and older ones that are still open in the store
    std::vector<PaidPurchase> paid;    // the last paid purchases; another device's game that replaces this game takes them over
    std::vector<PaidPurchase> owed;  // purchases of a replaced game, not given to the player yet; `granted` already contains them
    RECORD(PaymentsData, notes, granted, paid, owed)

    // Returns the note with this transaction id, or else the newest note for the product that has no transaction id yet.
    PurchaseNote* FindNote(std::string_view productId, std::string_view transactionId);
    void RemoveNote(PurchaseNote* note);
    bool IsGranted(std::string_view transactionId) const;
    void AddPaid(PaidPurchase purchase);
    void AddFromReplacedGame(const PaymentsData& other);  // takes over the purchases of a replaced game
    // Adds the notes of the previous game on this device. Calling it twice with the same notes changes nothing.
    void MergeNotes(const PaymentsData& previousGame);
};
