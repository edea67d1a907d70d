#pragma once

#include <cstdint>

// The clock of the game's frames. It stands still between them, and tests set it forward as they like.
class Time {
public:
    static double Now() { return _now; }              // seconds since the start, at the game's own pace
    static float Delta() { return _delta; }           // length of this frame, or of the fixed step that runs
    static double RealNow() { return _realNow; }      // as Now, untouched by the time scale
    static uint64_t Frame() { return _frame; }
    static float Scale() { return _scale; }
    static void SetScale(float scale) { _scale = scale; }
    static constexpr float FixedStep = 0.02f;

private:
    friend class World;

    static inline double _now = 0;
    static inline double _realNow = 0;
    static inline float _delta = 0;
    static inline float _scale = 1;
    static inline uint64_t _frame = 0;
};
