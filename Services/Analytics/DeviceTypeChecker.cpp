#include "Services/Analytics/DeviceTypeChecker.h"

#include "Engine/Frame/Device.h"

#include <algorithm>
#include <cmath>

DeviceTypeEnum DeviceTypeChecker::Decide(int width, int height, float dotsPerInch) {
    int shorter = std::max(1, std::min(width, height));
    float diagonal = std::hypot(static_cast<float>(width) / dotsPerInch, static_cast<float>(height) / dotsPerInch);
    return diagonal > 6.5f && std::max(width, height) / shorter < 2 ? DeviceTypeEnum::Tablet : DeviceTypeEnum::Phone;
}

DeviceTypeEnum DeviceTypeChecker::GetDeviceType() { return Decide(Device::ScreenWidth(), Device::ScreenHeight(), Device::DotsPerInch()); }
