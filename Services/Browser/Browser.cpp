#include "Services/Browser/Browser.h"

#include "Utility/Log.h"

#include <algorithm>

#include <spawn.h>
#include <sys/wait.h>

extern char** environ;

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

    // Pass the address as an argument of its own, never as part of a shell command. setsid detaches the browser from the game.
    std::string words[] = {"setsid", "--fork", "xdg-open", address};
    char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr};
    pid_t process;
    bool isStarted = posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments, environ) == 0;
    int status;
    return isStarted && waitpid(process, &status, 0) == process && status == 0;
}
