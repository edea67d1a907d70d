#include "Engine/Frame/Device.h"

#include "Utility/Log.h"

#include <SDL.h>

#include <fstream>

namespace {
std::string ReadFirstLine(const char* path, const char* fallback) {
    std::string line;
    std::getline(std::ifstream(path), line);
    return line.empty() ? fallback : line;
}

std::string FindCpuModel() {
    std::ifstream cpuInfo("/proc/cpuinfo");
    std::string line;
    while (std::getline(cpuInfo, line)) {
        bool isModel = line.starts_with("model name") || line.starts_with("Hardware");
        size_t colon = line.find(": ");
        if (isModel && colon != std::string::npos)
            return line.substr(colon + 2);
    }
    return "Unknown";
}
}  // namespace

const std::string& Device::Model() {
    static const auto model = ReadFirstLine("/sys/devices/virtual/dmi/id/product_name", SDL_GetPlatform());
    return model;
}

const std::string& Device::CpuType() {
#if defined(__aarch64__)
    static const std::string type = "ARM64";
#elif defined(__x86_64__)
    static const std::string type = "x86-64";
#else
    static const std::string type = "Unknown";
#endif
    return type;
}

const std::string& Device::CpuModel() {
    static const auto model = FindCpuModel();
    return model;
}

int Device::SystemMemory() { return SDL_GetSystemRAM(); }

std::vector<std::string> Device::Languages() {
    std::vector<std::string> languages;
    auto* locales = SDL_GetPreferredLocales();
    for (auto* locale = locales; locale && locale->language; ++locale)
        languages.push_back(locale->country ? Compose(locale->language, "-", locale->country) : locale->language);
    SDL_free(locales);
    return languages;
}

float Device::BatteryLevel() {
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    return percent < 0 ? 1 : static_cast<float>(percent) / 100;
}

const char* Device::BatteryStatus() {
    switch (SDL_GetPowerInfo(nullptr, nullptr)) {
    case SDL_POWERSTATE_ON_BATTERY: return "Discharging";
    case SDL_POWERSTATE_CHARGING: return "Charging";
    case SDL_POWERSTATE_CHARGED: return "Full";
    default: return "Unknown";
    }
}

// Stores the name of the graphics card, and the size and resolution of the screen. What is unknown keeps its default.
void Device::Measure(const char* gpu) {
    _gpu = gpu ? gpu : "";

    SDL_DisplayMode mode;
    if (SDL_GetDesktopDisplayMode(0, &mode) == 0 && mode.w > 0 && mode.h > 0) {
        _screenWidth = mode.w;
        _screenHeight = mode.h;
    }

    float dotsPerInch = 0;
    if (SDL_GetDisplayDPI(0, &dotsPerInch, nullptr, nullptr) == 0 && dotsPerInch > 0)
        _dotsPerInch = dotsPerInch;
}
