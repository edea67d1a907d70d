#pragma once

// How smoothly a screen runs, from its start to its end, and what it takes from the battery.
class PerformanceTracker {
public:
    static void StartSample();
    static void AddCustomParam(int currentLevel);
    static void EndSample();
    static void OnGoToBackground();
    static void OnGoToForeground();
};
