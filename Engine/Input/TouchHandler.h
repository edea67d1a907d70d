#pragma once

#include "Utility/Vector.h"

// A finger on the screen, or the mouse with its main button down.
struct Touch {
    int id = 0;
    Vector2 position, start, delta;  // in the world
};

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
    virtual void OnDragBegin(const Touch& touch) {}
    virtual void OnDrag(const Touch& touch) {}
    virtual void OnDragEnd(const Touch& touch) {}

protected:
    ~TouchHandler() = default;
};
