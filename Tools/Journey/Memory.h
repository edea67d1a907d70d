#pragma once

#include <cstdint>
#include <memory>

// What somebody beside the game remembers of it. The game may be killed before it has saved what it did last; then that never
// happened.
class Memory {
public:
    virtual void Keep() = 0;    // all that happened up to now is saved
    virtual void Forget() = 0;  // what happened since then isn't
    virtual void KeepUntil(int64_t) {}  // only what happened before the document's save of that number
    virtual bool IsOfPurse() const { return false; }  // and of nothing else

    // All that is kept by now. The player may go on from here later, and on another device.
    virtual std::shared_ptr<const void> Page() = 0;
    virtual void TurnBackTo(const void* page) = 0;

protected:
    ~Memory() = default;
};
