#pragma once

#include <cstdint>

enum class DeviceTypeEnum : int32_t { Tablet, Phone };

class DeviceTypeChecker {
public:
    static DeviceTypeEnum GetDeviceType();
    static DeviceTypeEnum Decide(int width, int height, float dotsPerInch);
};
