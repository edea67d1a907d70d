#include "Communication/DnsResolver.h"

#include "Utility/Log.h"

#include <algorithm>

std::string DnsResolver::GetSocketAddress(std::string_view path) {
    std::string_view address = GetServerAddress();
    return Compose("ws", address.substr(std::min<size_t>(4, address.size())), path);  // "https" becomes "wss"
}
