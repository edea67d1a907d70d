#pragma once

#include <string>
#include <string_view>
#include <vector>

class StringExtensions {
public:
    // Fills {0}, {1} and so on. A text whose braces don't fit the arguments comes back as it is.
    static std::string SwapPlaceholders(std::string_view text, const std::vector<std::string>& args);
};
