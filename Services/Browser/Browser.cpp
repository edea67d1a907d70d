#include "Services/Browser/Browser.h"

#include "Utility/Log.h"

#include <algorithm>

#include <spawn.h>
#include <sys/wait.h>

extern char** environ;

bool Browser::MayOpen(std::string_view address) {
    bool isPlain = std::all_of(address.begin(), address.end(), [](char letter) {
        return letter > ' ' && letter < 0x7F && std::string_view("\"'<>\\^`{|}").find(letter) == std::string_view::npos;
    });
    for (std::string_view start : {"https://", "market://", "itms-apps://"})
        if (isPlain && address.size() > start.size() && address.starts_with(start))
            return address[start.size()] != '/';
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
    int status;
    return posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments, environ) == 0 && waitpid(process, &status, 0) == process &&
           status == 0;
}
