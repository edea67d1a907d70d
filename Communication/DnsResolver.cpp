#include "Communication/DnsResolver.h"

#include "Utility/Log.h"

#include <algorithm>

// Returns the host of the game server as an HTTP request names it: with the port, unless it is the default port. A login is signed for this
// host, so the text must always be the same.
std::string_view DnsResolver::GetHost() {
    std::string_view address = GetServerAddress();
    bool isEncrypted = address.starts_with("https:");
    address.remove_prefix(std::min(address.find("//") + 2, address.size()));
    auto host = address.substr(0, address.find('/'));

    std::string_view defaultPort = isEncrypted ? ":443" : ":80";
    if (host.ends_with(defaultPort))
        host.remove_suffix(defaultPort.size());
    return host;
}

std::string DnsResolver::GetSocketAddress(std::string_view path) {
    std::string_view address = GetServerAddress();
    return Compose("ws", address.substr(std::min<size_t>(4, address.size())), path);  // "https" becomes "wss"
}
