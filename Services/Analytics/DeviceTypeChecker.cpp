#include "Services/Analytics/DeviceTypeChecker.h"

#include "Engine/Frame/Device.h"

#include <algorithm>
#include <cmath>

// A tablet has a large screen that isn't as narrow as that of a phone.
DeviceTypeEnum DeviceTypeChecker::Decide(int width, int height, float dotsPerInch) {
    float diagonalInInches = std::hypot(static_cast<float>(width) / dotsPerInch, static_cast<float>(height) / dotsPerInch);
    int longerSide = std::max(width, height);
    int shorterSide = std::max(1, std::min(width, height));
    bool isTablet = diagonalInInches > 6.5f && longerSide / shorterSide < 2;
    return isTablet ? DeviceTypeEnum::Tablet : DeviceTypeEnum::Phone;
}

DeviceTypeEnum DeviceTypeChecker::GetDeviceType() { return Decide(Device::ScreenWidth(), Device::ScreenHeight(), Device::DotsPerInch()); }
