#pragma once

#include "Utility/Vector.h"

// Sends touches to the TouchHandlers, one at a time: while a finger presses something, other fingers are
// ignored. SetEnabled(false) cancels the current touch and disables all others, also in popups, except
// for taps on a Button with acceptsEarlyTaps. Ignores the second tap of a double tap if the first one has
// changed what is under the finger.
class Input {
public:
    static void SetEnabled(bool enabled);
    static bool IsEnabled();

    // Called by the window, or by a script that plays the game.
    static void Press(int id, Vector2 position);
    static void Move(int id, Vector2 position);
    static void Release(int id, Vector2 position);
    static void ScrollWheel(Vector2 position, Vector2 notches);  // the mouse wheel: scrolls the list at this position
    static void CancelAll();
    static void Reset();  // cancels the current touch and forgets all earlier ones, because the World is destroyed
    static void Tap(Vector2 position);

    static int TouchCount();
    static uint64_t LastPressFrame();  // the frame of the last press anywhere on the screen
    static Vector2 LastPosition();
    // Returns the seconds since the last tap in this area, whatever was there then. Doesn't count the current touch. Returns infinity
    // if there was no tap in the last few seconds.
    static double SecondsSinceTapIn(const Rect& area);
};
