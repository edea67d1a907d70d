#pragma once

#include <cstdint>
#include <memory>

// Something that a simulation records about a player, outside of the game's own saves, to check that nothing gets lost: what the player got
// and spent (Ledger), or which gifts the player has had (Receipts). It must always match the save with which the game continues. If the
// game is killed before it has saved its last changes, the history has to forget them, too.
class PlayerHistory {
public:
    virtual void Confirm() = 0;  // everything that was recorded up to now has been saved
    virtual void DropUnconfirmed() = 0;  // drops everything since Confirm(), because it wasn't saved
    virtual void ConfirmUntil(int64_t) {}  // only changes up to the save with this number have been saved
    // Returns true if it records only the wallet, which may be saved earlier than the rest.
    virtual bool CoversOnlyWallet() const { return false; }

    // Returns a copy of everything that was recorded. RestoreSnapshot() restores it when the player continues from an older save or on
    // another device.
    virtual std::shared_ptr<const void> Snapshot() = 0;
    virtual void RestoreSnapshot(const void* snapshot) = 0;

protected:
    ~PlayerHistory() = default;
};
