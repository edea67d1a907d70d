#pragma once

class Json;

// Tells the services that a desktop has in place of real ones what comes next.
class TestServices {
public:
    // {"store": {"answer": "Refused", "times": 2}} or {"video": {"answer": "NothingToLoad"}}; what else can be said stands in
    // Services/Store/TestStore.h and Services/Ads/TestVideoAds.h. From any thread; throws JsonError for what makes no sense.
    static void Tell(const Json& command);
};
