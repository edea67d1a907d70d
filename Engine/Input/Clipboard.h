#pragma once

#include <string>

// What other programs can paste.
class Clipboard {
public:
    static bool Copy(const std::string& text);  // false when there is none
};
