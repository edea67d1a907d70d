#pragma once

#include "Utility/Record.h"

// How this device is connected to the world. Says nothing about whether a server answers.
ENUM(NetworkReachability, uint8_t, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork)

NetworkReachability GetNetworkReachability();
