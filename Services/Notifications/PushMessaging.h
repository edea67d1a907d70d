#pragma once

#include "Utility/Event.h"

#include <string>

// The outside service through which the server reaches a sleeping device. There is none on a desktop.
class IPushMessaging {
public:
    virtual ~IPushMessaging() = default;
    virtual std::string CurrentToken() = 0;  // empty: none yet
    virtual void SubscribeToTopic(const std::string& topic) = 0;

    Event<const std::string&> TokenReceived{"push token"};  // on the main thread
};
