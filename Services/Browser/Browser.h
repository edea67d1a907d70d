#pragma once

#include <string>
#include <string_view>

// Pages outside the game: the store, help, terms. Their addresses come from servers, so only secure pages and the device's
// own store are opened, whatever else the system would know what to do with.
class Browser {
public:
    static bool Open(const std::string& address);  // false when it is refused or there is nothing to open it with
    static bool MayOpen(std::string_view address);
};
