#pragma once

class Json;

// Controls the test store and the test video ads, which replace the real services on a desktop.
class TestServices {
public:
    // Sets the next answers of the test store: {"store": {"answer": "Refused", "times": 2}}, or of the test video ads:
    // {"video": {"answer": "NothingToLoad"}}. Services/Store/TestStore.h and Services/Ads/TestVideoAds.h list the possible values. Can be
    // called from any thread. Throws JsonError for an unknown name or value.
    static void HandleCommand(const Json& command);
};
