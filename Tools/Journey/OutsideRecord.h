#pragma once

#include <cstdint>
#include <memory>

// A record of the game that is kept outside of it, to check that nothing gets lost. If the game is killed before it has saved its last
// changes, the record has to forget them, too.
class OutsideRecord {
public:
    virtual void Keep() = 0;    // everything up to now has been saved
    virtual void Forget() = 0;  // nothing since Keep() has been saved: drop it
    virtual void KeepUntil(int64_t) {}  // only changes before the save of this number have been saved
    virtual bool IsOfPurse() const { return false; }  // true if it records only the wallet

    // Returns a copy of everything that was kept. RewindTo() restores it when the player continues from an older save or on another
    // device.
    virtual std::shared_ptr<const void> Page() = 0;
    virtual void RewindTo(const void* page) = 0;

protected:
    ~OutsideRecord() = default;
};
