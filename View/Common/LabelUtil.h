#pragma once

#include <string>

class LabelUtil {
public:
    static std::string ToPercentage(float progress);  // 0.999: "99%"
};
