#pragma once

#include "Engine/Graphics/DrawList.h"

// How soon the next frame is due, which is what a battery lives by. All that the screen can show while somebody plays or something
// moves; 30 a second where signs only sway by themselves; a third where nothing changes.
class Pace {
public:
    // After each frame, with what it drew and how long it was. Tells how many of the screen's pictures it may stay.
    int FramesToStay(const DrawList& drawn, bool isNew, bool isTouched, float seconds);

private:
    bool HasMoved(const DrawList& drawn, float seconds) const;  // with as many pieces as before

    DrawList _last;
    float _sinceTouch = 0, _sinceMove = 0, _sinceNew = 0;
    float _moving = 0;  // for how long without a rest
};
