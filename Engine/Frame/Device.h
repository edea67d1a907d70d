#pragma once

#include <string>
#include <vector>

// Information about the device that the game runs on.
class Device {
public:
    static const std::string& Model();
    static const std::string& CpuType();
    static const std::string& CpuModel();
    static int SystemMemory();  // MB
    static std::vector<std::string> Languages();  // the user's languages, the preferred one first: "de-AT", "en"

    // These values are known once there is a window. Before that, Gpu() is empty, and the screen has the size of a typical phone.
    static const std::string& Gpu() { return _gpu; }
    static int ScreenWidth() { return _screenWidth; }  // in pixels
    static int ScreenHeight() { return _screenHeight; }
    static float DotsPerInch() { return _dotsPerInch; }

    // The highest number of frames a second that the game draws on this device.
    static int FrameRate() { return _frameRate; }
    static void SetFrameRate(int rate) { _frameRate = rate; }

    static float BatteryLevel();         // 0 to 1; 1 without a battery
    static const char* BatteryStatus();  // "Charging", "Discharging", "Full" or "Unknown"

private:
    friend class Window;
    static void Measure(const char* gpu);

    static inline std::string _gpu;
    static inline int _screenWidth = 1080, _screenHeight = 2340;
    static inline float _dotsPerInch = 400;
    static inline int _frameRate = 60;
};
