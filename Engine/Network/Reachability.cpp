#include "Engine/Network/Reachability.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <string_view>

NetworkReachability GetNetworkReachability() {
    auto found = NetworkReachability::NotReachable;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0)
        return found;
    for (auto* entry = first; entry; entry = entry->ifa_next) {
        bool isInternet = entry->ifa_addr && (entry->ifa_addr->sa_family == AF_INET || entry->ifa_addr->sa_family == AF_INET6);
        if (!isInternet || !(entry->ifa_flags & IFF_RUNNING) || (entry->ifa_flags & IFF_LOOPBACK))
            continue;
        std::string_view name = entry->ifa_name;
        bool isCarrier = name.starts_with("rmnet") || name.starts_with("ppp") || name.starts_with("wwan") || name.starts_with("pdp_ip");
        found = isCarrier ? NetworkReachability::ReachableViaCarrierDataNetwork : NetworkReachability::ReachableViaLocalAreaNetwork;
        if (!isCarrier)
            break;
    }
    freeifaddrs(first);
    return found;
}
