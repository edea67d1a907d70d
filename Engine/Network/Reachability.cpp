#include "Engine/Network/Reachability.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <string_view>

// Finds out whether the device has a connection, and whether it is only a mobile one. Goes through all network interfaces that are in use.
NetworkReachability GetNetworkReachability() {
    auto reachability = NetworkReachability::NotReachable;
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0)
        return reachability;

    for (auto* entry = interfaces; entry; entry = entry->ifa_next) {
        bool isInternet = entry->ifa_addr && (entry->ifa_addr->sa_family == AF_INET || entry->ifa_addr->sa_family == AF_INET6);
        if (!isInternet || !(entry->ifa_flags & IFF_RUNNING) || (entry->ifa_flags & IFF_LOOPBACK))
            continue;

        std::string_view name = entry->ifa_name;
        bool isMobileData = name.starts_with("rmnet") || name.starts_with("ppp") || name.starts_with("wwan") || name.starts_with("pdp_ip");
        if (!isMobileData) {
            reachability = NetworkReachability::ReachableViaLocalAreaNetwork;
            break;
        }
        reachability = NetworkReachability::ReachableViaCarrierDataNetwork;  // unless there is a local network, too
    }
    freeifaddrs(interfaces);
    return reachability;
}
