#pragma once

#include "Utility/Vector.h"

// A finger on the screen, or the mouse with its main button down.
struct Touch {
    int id = 0;
    Vector2 position, start, delta;  // in the world
};

constexpr float FingerWidth = 75;  // 4 mm on a small phone

// What a component derives from, too, to hear of fingers. A touch goes to the topmost graphic and from there to the
// nearest handler above that takes it.
class TouchHandler {
public:
    virtual bool TakesPresses() const { return true; }
    virtual void OnPress(const Touch& touch) {}
    virtual void OnRelease(const Touch& touch) {}  // also when a press is cancelled
    virtual void OnClick(const Touch& touch) {}    // pressed and released here

    virtual bool TakesDrags() const { return false; }
    virtual bool TakesDragsAlong(Vector2 way) const { return TakesDrags(); }  // those that begin in this direction
    virtual float LongestSlip() const { return FingerWidth; }  // of a tap on something in it, which is no drag yet
    virtual void OnDragBegin(const Touch& touch) {}
    virtual void OnDrag(const Touch& touch) {}
    virtual void OnDragEnd(const Touch& touch) {}

    virtual bool TakesTurns(Vector2 notches) const { return false; }  // of the wheel
    virtual void OnTurn(Vector2 notches) {}

protected:
    ~TouchHandler() = default;
};
