#pragma once

#include <string>

// The clipboard that is shared with other programs.
class Clipboard {
public:
    static bool Copy(const std::string& text);  // false if the system has no clipboard
};
