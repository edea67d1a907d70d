#pragma once

#include "Utility/Log.h"

// How many moves that are being shown want the player to keep off: the table, the stock or the undo button.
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
