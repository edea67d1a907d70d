#pragma once

#include "Engine/Graphics/DrawList.h"

// Lowers the frame rate to save battery. The game draws at the full rate while the player touches the screen or something moves fast, at
// half the rate while things only move slowly, and at a third of the rate while nothing changes.
class FrameRateControl {
public:
    // Call this after each frame, with the DrawList and the length of the frame. Returns after how many frames, counted at the full
    // rate, the next frame is due.
    int FramesUntilNextDraw(const DrawList& drawn, bool hasChanged, bool isTouched, float seconds);

private:
    bool HasMovedFast(const DrawList& drawn, float seconds) const;

    DrawList _lastDrawn;
    float _secondsSinceTouch = 0, _secondsSinceMove = 0, _secondsSinceChange = 0;
    float _secondsMoving = 0;  // seconds of fast movement without a pause
};
