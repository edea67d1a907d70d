#pragma once

#include <cstdint>

class Database;

// The clock of a server that runs on a player's device. The device's own clock can't be trusted: players can change it, and an empty
// battery sets it back. Events would end too early, or players would wait for days that are already over. So this clock continues from the
// last time that it has stored. It never goes back, and it only goes forward by a time that can really have passed. While the device
// isn't restarted, it knows exactly how much time has passed.
class TamperProofClock {
public:
    explicit TamperProofClock(Database& database);

    int64_t Now() const;
    void StoreTime() const;  // call this whenever a player gets the time: the clock must never go back behind that time

private:
    Database& _database;
    int64_t _deviceStartTime = 0;  // when the device was started, in the time of this clock
    bool _isSure = true;  // false if the device was restarted with a wrong clock, which may still be corrected later
};
