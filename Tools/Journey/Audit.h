#pragma once

#include "JourneyDevice.h"
#include "Ledger.h"

#include <set>

class DailyPlayer;

// Checks that nothing got lost or came twice: compares what a player has with the Ledger, with the server's copy, and with what a restart
// reads.
class Audit {
public:
    Audit(const Ledger& ledger, JourneyDevice& device) : _ledger(ledger), _device(device) {}

    void AddGift();  // stores a gift of one coin for the player at the server
    // Restarts the game. Throws std::runtime_error with the difference if something doesn't match.
    void Compare(const DailyPlayer& player);

private:
    void OpenBothDevices() const;
    void CompareWallet() const;
    double FindUndeliveredDollars() const;
    void ComparePayments() const;
    bool IsGiftMissing() const;
    void CompareGifts() const;
    void CompareTeams(const DailyPlayer& player);
    void NoteFoundedTeam();
    bool SaveToServer() const;
    void CompareServer() const;
    void CompareRestart() const;

    const Ledger& _ledger;
    JourneyDevice& _device;
    std::vector<int64_t> _gifts;  // ids of the gifts from AddGift()
    std::set<int64_t> _founded;  // ids of the teams that the player has founded
};
