#pragma once

#include <cstdint>
#include <memory>

// Something that a simulation records about the game, outside of the game's own saves, to check that nothing gets lost. If the game is
// killed before it has saved its last changes, this record has to forget them, too.
class OutsideRecord {
public:
    virtual void Confirm() = 0;    // everything that was recorded up to now has been saved
    virtual void DropUnconfirmed() = 0;  // drops everything since Confirm(), because it wasn't saved
    virtual void ConfirmUntil(int64_t) {}  // only changes up to the save with this number have been saved
    virtual bool RecordsOnlyWallet() const {
        return false;
    }  // true if it records only the wallet, which may be saved earlier than the rest

    // Returns a copy of everything that was kept. RestoreSnapshot() restores it when the player continues from an older save or on another
    // device.
    virtual std::shared_ptr<const void> Snapshot() = 0;
    virtual void RestoreSnapshot(const void* snapshot) = 0;

protected:
    ~OutsideRecord() = default;
};
