#pragma once

#include <string>
#include <string_view>

// Where the game server is: "https://" and its name, no slash at the end. A server on this very machine may do without
// the "s".
class DnsResolver {
public:
    static const std::string& GetServerAddress() { return MainServerAddress; }
    static std::string GetSocketAddress(std::string_view path);  // "wss://…"

    static inline std::string MainServerAddress;
};
