#pragma once

#include "Services/Ads/VideoAds.h"
#include "Utility/ScriptedAnswers.h"
#include "Utility/Record.h"

// The outcome of the next test videos, for tests and for trying out failures.
ENUM(VideoAnswer, uint8_t, Show,
     Watched,  // Watched and ClosedEarly end at once, without showing anything
     ClosedEarly,
     Failed,  // the video is loaded, but can't be shown
     NothingToLoad,
     Silent  // loading never ends
)

struct VideoOrder {
    VideoAnswer answer = VideoAnswer::Show;
    int32_t times = 1;  // number of videos that are loaded with this order; negative for all of them from now on
    double delay = 0;   // seconds until the video is loaded
    int32_t code = 3;   // error code for NothingToLoad
    RECORD(VideoOrder, answer, times, delay, code)
};

// The video ads of a device that has no real ones. Instead of a video, shows a screen for five seconds that says so. A VideoOrder only
// affects videos that are loaded after it was added.
class TestVideoAds final : public IVideoAds, public RoutineOwner {
public:
    // Shows the video to the player and returns whether it was watched to the end. While this is null, every video counts as watched.
    static inline Answer<bool> (*ShowToPlayer)() = nullptr;

    static TestVideoAds& Instance();  // throws if the device has real videos
    void AddAnswer(VideoOrder order) { _answers.Add(order); }

    Answer<std::optional<AdError>> UpdateConsent(bool isUnderAge) override;
    Answer<std::optional<AdError>> ShowConsentForm() override;
    bool CanRequestAds() const override { return true; }
    bool HasConsented() const override { return true; }
    void SendConsentToNetworks(bool, bool) override {}
    Answer<std::vector<AdapterStatus>> Start() override;
    Answer<LoadedAd> Load(std::string adUnit) override;

private:
    ScriptedAnswers<VideoOrder> _answers;
};
