#include "Services/Ads/TestVideoAds.h"

namespace {
class TestVideo final : public IRewardedAd, public RoutineOwner {
public:
    explicit TestVideo(VideoAnswer answer) : _answer(answer) {}

    bool CanShow() const override { return !_wasShown; }
    // Each video can be shown once. The player only gets a reward for a video that was watched to its end.
    Answer<AdEnding> Show() override {
        _wasShown = true;
        co_await NextFrame();
        if (_answer == VideoAnswer::Failed)
            co_return AdEnding::Failed;

        bool isWatched = _answer != VideoAnswer::ClosedEarly;
        if (_answer == VideoAnswer::Show && TestVideoAds::ShowToPlayer)
            isWatched = co_await TestVideoAds::ShowToPlayer();
        co_return isWatched ? AdEnding::Rewarded : AdEnding::ClosedEarly;
    }

private:
    VideoAnswer _answer;
    bool _wasShown = false;
};

std::unique_ptr<IVideoAds>& Current() {
    static auto& ads = *new std::unique_ptr<IVideoAds>;
    if (!ads)
        ads = std::make_unique<TestVideoAds>();
    return ads;
}
}  // namespace

IVideoAds& IVideoAds::Instance() { return *Current(); }
void IVideoAds::Use(std::unique_ptr<IVideoAds> ads) { Current() = std::move(ads); }

TestVideoAds& TestVideoAds::Instance() { return dynamic_cast<TestVideoAds&>(IVideoAds::Instance()); }

// There is no consent form on a desktop, so these functions report success.
Answer<std::optional<AdError>> TestVideoAds::UpdateConsent(bool) {
    co_await NextFrame();
    co_return std::nullopt;
}
Answer<std::optional<AdError>> TestVideoAds::ShowConsentForm() {
    co_await NextFrame();
    co_return std::nullopt;
}
Answer<std::vector<AdapterStatus>> TestVideoAds::Start() {
    co_await NextFrame();
    co_return std::vector<AdapterStatus>{{"test", true, ""}};
}

// Loads a test video. Tests can order what happens: an error, a delay, or no answer at all.
Answer<LoadedAd> TestVideoAds::Load(std::string) {
    auto order = _answers.UseFirst([](auto&) { return true; });
    co_await NextFrame();
    co_await RealSeconds(order.delay);
    co_await Until([&] { return order.answer != VideoAnswer::Silent; });  // waits forever if it is Silent

    LoadedAd loaded;
    if (order.answer == VideoAnswer::NothingToLoad)
        loaded.error = AdError{order.code, "There is no test video."};
    else
        loaded.ad = std::make_unique<TestVideo>(order.answer);
    co_return loaded;
}
