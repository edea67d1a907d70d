#pragma once

#include "Engine/Routines/Routine.h"

enum class TextureId : uint16_t;

// Runs callbacks on the main thread. Can be called from any thread. A callback always runs
// later, never inside the call, and not at all if its owner has been destroyed by then.
class MainThreadUtil {
public:
    static void Invoke(Callback<> action);
    static void Invoke(Callback<> action, float delay);                 // in seconds of game time
    static void InvokeInFrames(Callback<> action, int numberOfFrames);  // after this many frames have been drawn
    static void InvokeNextFrame(Callback<> action) { InvokeInFrames(std::move(action), 1); }

    // Downloads a picture. The callback gets TextureId::None if that fails.
    static void DownloadImage(std::string url, Callback<TextureId> callback);

    // Starts a routine that continues even if the object that starts it is destroyed. Main thread only.
    static RunningRoutine Run(Routine routine);
};
