#pragma once

#include <string>
#include <string_view>

// The address of the game server: "https://" and the host name, without a slash at the end. A server on this machine may use "http://".
class DnsResolver {
public:
    static const std::string& GetServerAddress() { return MainServerAddress; }
    static std::string_view GetHost();  // with the port, unless it is the default port
    static std::string GetSocketAddress(std::string_view path);  // begins with "wss://", or "ws://" for a server without encryption

    static inline std::string MainServerAddress;
};
