#pragma once

// Measures the average frame rate and the battery use of a screen, and logs them when the screen ends or the game goes to the background.
class PerformanceTracker {
public:
    static void StartSample();
    static void AddCustomParam(int currentLevel);
    static void EndSample();
    static void OnGoToBackground();
    static void OnGoToForeground();
};
