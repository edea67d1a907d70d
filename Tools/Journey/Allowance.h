#pragma once

#include "JourneyDevice.h"
#include "Records/VideoAds/VideoAdsPlacement.h"
#include "Services/Store/TestStore.h"

#include <string_view>

struct Habits;

// What a simulated player may spend: time for videos, dollars, and coins that no level needs.
class Allowance {
public:
    double dollars = 0;  // spent since a caller last set it to 0
    int videos = 0;

    Allowance(const Habits& habits, JourneyDevice& device) : _habits(habits), _device(device) {}

    void BeginDay();
    bool WatchVideo(VideoAdsPlacement placement);
    bool Buy(std::string_view productId, const StoreOrder& order = {});
    bool BuyBestOffer();  // the affordable offer with the highest value for a dollar; false if there is none
    // Returns whether the player can spend these coins and still keep enough for extra cards in levels.
    bool CanSpare(int64_t coins) const;

private:
    const Habits& _habits;
    JourneyDevice& _device;
    int _videosLeft = 0;
    double _dollarsLeft = 0;
};
