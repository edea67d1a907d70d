#pragma once

#include "Services/Ads/VideoAds.h"
#include "Utility/Orders.h"
#include "Utility/Record.h"

// What comes of the videos to come, for tests and for trying out a bad day.
ENUM(VideoAnswer, uint8_t, Show,
     Watched,  // these two without a screen
     ClosedEarly,
     Failed,  // when it is to be shown
     NothingToLoad,
     Silent  // never loaded
)

struct VideoOrder {
    VideoAnswer answer = VideoAnswer::Show;
    int32_t times = 1;  // videos that are loaded; below 0: until further notice
    double delay = 0;   // seconds until it is loaded
    int32_t code = 3;   // of the error when there is nothing to load
    RECORD(VideoOrder, answer, times, delay, code)
};

// The videos of a device that has none: a screen that says so, for five seconds. One that is loaded already has its order.
class TestVideoAds final : public IVideoAds, public RoutineOwner {
public:
    // Shows it to the player; whether to the end. Everybody watches it as long as there is no screen for it.
    static inline Answer<bool> (*ShowToPlayer)() = nullptr;

    static TestVideoAds& Instance();  // throws when the device has videos of its own
    void Expect(VideoOrder order) { _orders.Add(order); }

    Answer<std::optional<AdError>> UpdateConsent(bool isUnderAge) override;
    Answer<std::optional<AdError>> ShowConsentForm() override;
    bool CanRequestAds() const override { return true; }
    bool HasConsented() const override { return true; }
    void TellNetworks(bool, bool) override {}
    Answer<std::vector<AdapterStatus>> Start() override;
    Answer<LoadedAd> Load(std::string adUnit) override;

private:
    Orders<VideoOrder> _orders;
};
