#pragma once

#include <string>
#include <string_view>

// Opens web pages such as the store, the help and the terms. Their addresses come from servers, so only https addresses and those of the
// device's app store are allowed.
class Browser {
public:
    static bool Open(const std::string& address);  // returns false if the address isn't allowed or couldn't be opened
    static bool MayOpen(std::string_view address);
};
