#pragma once

#include "JourneyDevice.h"
#include "Ledger.h"

#include <set>

class DailyPlayer;

// Compares what a player has with all that ever came and went, with the server, and with what a restart finds.
class Books {
public:
    Books(const Ledger& ledger, JourneyDevice& device) : _ledger(ledger), _device(device) {}

    void AddGift();  // waits at the server
    // Ends the game and begins it anew. Throws std::runtime_error that says what differs.
    void Compare(const DailyPlayer& player);

private:
    void OpenBothDevices() const;
    void ComparePurse() const;
    double FindUnpaid() const;
    void ComparePayments() const;
    bool LacksGift() const;
    void CompareGifts() const;
    void CompareTeams(const DailyPlayer& player);
    bool BringToServer() const;
    void CompareServer() const;
    void CompareRestart() const;

    const Ledger& _ledger;
    JourneyDevice& _device;
    std::vector<int64_t> _gifts;  // from the server
    std::set<int64_t> _founded;  // teams that the player has been seen to lead
};
