#pragma once

#include "Engine/Routines/Routine.h"

enum class TextureId : uint16_t;

// Hands work to the main thread, from any thread. It always runs later, never inside the call, and does nothing once its
// owner has gone.
class MainThreadUtil {
public:
    static void Invoke(Callback<> action);
    static void Invoke(Callback<> action, float delay);                 // seconds of the game's time
    static void InvokeInFrames(Callback<> action, int numberOfFrames);  // after so many frames have been drawn
    static void InvokeNextFrame(Callback<> action) { InvokeInFrames(std::move(action), 1); }

    // A picture from the world outside, TextureId::None when it can't be had.
    static void DownloadImage(std::string url, Callback<TextureId> callback);

    // On the main thread: a routine that outlives whoever starts it.
    static RunningRoutine Run(Routine routine);
};
