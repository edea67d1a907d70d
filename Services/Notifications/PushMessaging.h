#pragma once

#include "Utility/Event.h"

#include <string>

// The external service that delivers push messages from the server to the device. A desktop has none.
class IPushMessaging {
public:
    virtual ~IPushMessaging() = default;
    virtual std::string CurrentToken() = 0;  // empty if there is none yet
    virtual void SubscribeToTopic(const std::string& topic) = 0;

    Event<const std::string&> TokenReceived{"push token"};  // raised on the main thread
};
