#pragma once

#include "Engine/Scene/Graphic.h"
#include "Utility/Event.h"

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
    virtual void OnDragBegin(const Touch& touch) {}
    virtual void OnDrag(const Touch& touch) {}
    virtual void OnDragEnd(const Touch& touch) {}

protected:
    ~TouchHandler() = default;
};

// Brings touches to those who handle them, one at a time: while a finger is down, others do nothing. One switch stops all
// touches, popups included; switching it off cancels what is pressed.
class Input {
public:
    static void SetEnabled(bool enabled);
    static bool IsEnabled();

    // Told by the window, or by a script that plays.
    static void Press(int id, Vector2 position);
    static void Move(int id, Vector2 position);
    static void Release(int id, Vector2 position);
    static void CancelAll();
    static void Tap(Vector2 position);

    static int TouchCount();
    static uint64_t LastPressFrame();  // the frame in which a finger last came down anywhere
    static Vector2 LastPosition();
};

// The plain button: press and release on it raise `click`, when it and the groups above are interactable.
class Button : public Component, public TouchHandler {
public:
    bool interactable = true;
    Event<> click{"click"};

    bool IsInteractable() const { return interactable && IsEnabled() && DrawOrder::IsInteractable(Object()); }
    void OnClick(const Touch& touch) override;
};
