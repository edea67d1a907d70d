#pragma once

#include "Utility/Log.h"

// Locks the table, the stock or the undo button while moves are being shown. Counts the moves that need the lock.
class ViewLock {
public:
    explicit ViewLock(const char* name) : _name(name) {}

    void Acquire() { ++_count; }
    void Release() {
        if (--_count < 0)
            LogError(Compose(_name, ": mutex is less than 0"));
    }
    bool IsHeld() const { return _count > 0; }

private:
    const char* _name;
    int _count = 0;
};
