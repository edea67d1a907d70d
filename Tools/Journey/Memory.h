#pragma once

// What somebody beside the game remembers of it. The game may be killed before it has saved what it did last; then that never
// happened.
class Memory {
public:
    virtual void Keep() = 0;    // all that happened up to now is saved
    virtual void Forget() = 0;  // what happened since then isn't
    virtual bool IsOfPurse() const { return false; }  // and of nothing else

protected:
    ~Memory() = default;
};
