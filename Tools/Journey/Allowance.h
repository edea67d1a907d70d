#pragma once

#include "JourneyDevice.h"
#include "Records/VideoAds/VideoAdsPlacement.h"
#include "Services/Store/TestStore.h"

#include <string_view>

struct Habits;

// What somebody may spend: time for videos, money, and coins that no level needs.
class Allowance {
public:
    double dollars = 0;  // spent so far, until somebody begins to count anew
    int videos = 0;

    Allowance(const Habits& habits, JourneyDevice& device) : _habits(habits), _device(device) {}

    void BeginDay();
    bool WatchVideo(VideoAdsPlacement placement);
    bool Buy(std::string_view productId, const StoreOrder& order = {});
    bool BuyBestOffer();  // what brings most for a dollar of all that is offered now
    // Coins that a level may soon need stay in the purse.
    bool CanSpare(int64_t coins) const;

private:
    const Habits& _habits;
    JourneyDevice& _device;
    int _videosLeft = 0;
    double _dollarsLeft = 0;
};
