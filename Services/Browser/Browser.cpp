#include "Services/Browser/Browser.h"

#include "Utility/Log.h"

#include <SDL.h>

bool Browser::MayOpen(std::string_view address) {
    constexpr std::string_view ForbiddenCharacters = "\"'<>\\^`{|}";
    for (char letter : address) {
        bool isPrintable = letter > ' ' && letter < 0x7F;
        if (!isPrintable || ForbiddenCharacters.find(letter) != std::string_view::npos)
            return false;
    }

    for (std::string_view scheme : {"https://", "market://", "itms-apps://"}) {
        bool hasHost = address.size() > scheme.size() && address[scheme.size()] != '/';
        if (address.starts_with(scheme))
            return hasHost;
    }
    return false;
}

bool Browser::Open(const std::string& address) {
    if (!MayOpen(address)) {
        LogWarning(Compose("an address is not opened: ", address));
        return false;
    }

    return SDL_OpenURL(address.c_str()) == 0;
}
