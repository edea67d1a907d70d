#pragma once

#include <cstdint>

// The game's clock. It only advances at the beginning of a frame, so it stays
// the same during the frame. Tests can advance it as they like.
class Time {
public:
    static double Now() { return _now; }          // seconds since the start, affected by the time scale
    static float Delta() { return _delta; }       // length of this frame in seconds; in OnFixedUpdate() it is FixedStep
    static double RealNow() { return _realNow; }  // like Now(), but not affected by the time scale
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
