#include "View/VideoAds/TestVideoPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Ads/TestVideoAds.h"
#include "Utility/Log.h"

COMPONENT(TestVideoPopup, Popup, secondsLeft)

static const bool isRegistered = [] {
    TestVideoAds::ShowToPlayer = &TestVideoPopup::Watch;
    return true;
}();

Answer<bool> TestVideoPopup::Watch() {
    auto isWatched = std::make_shared<bool>(false);
    auto popup = FromTemplate<TestVideoPopup>("UI/Popup/TestVideoPopup");
    popup->_isWatched = isWatched;
    co_await UntilDestroyed(popup);
    co_return *isWatched;
}

Routine TestVideoPopup::Play() {
    constexpr int VideoSeconds = 5;
    for (int remainingSeconds = VideoSeconds; remainingSeconds > 0; --remainingSeconds) {
        secondsLeft->SetText(Compose(remainingSeconds));
        co_await Seconds(1);
    }
    *_isWatched = true;
    Close();
}
