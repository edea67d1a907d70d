#pragma once

#include "Utility/Record.h"

// How this device is connected to the internet. Doesn't tell whether a server can be reached.
ENUM(NetworkReachability, uint8_t, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork)

NetworkReachability GetNetworkReachability();
