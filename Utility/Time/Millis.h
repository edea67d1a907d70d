#pragma once

#include <cstdint>

// Durations in milliseconds, to calculate with timestamps: GameTime::UtcNowTimestamp() + Millis::Hour.
struct Millis {
    static constexpr int64_t Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour, Week = 7 * Day;
};
