#pragma once

#include "Allowance.h"
#include "Players/EventVisit.h"
#include "Receipts.h"

#include <map>

class Competition;

// Takes part in all events that there are, as their screens let one: joins, plays, and collects whatever waits.
class EventPlayer final : EventGuest {
public:
    EventPlayer(Allowance& allowance, JourneyDevice& device, uint64_t seed) : EventGuest(seed), _allowance(allowance), _device(device) {
        device.Memories.push_back(&_receipts);
    }

    void VisitAll();  // at home

private:
    void Receive(const Rewards&) override {}  // the books follow the purse
    void Receive(std::string_view part, int64_t event, int64_t number, const Rewards&) override { _receipts.Enter(part, event, number); }
    bool Pays(int64_t coins) override { return coins == 0 || _allowance.CanSpare(coins); }
    bool Buys(std::string_view productId) override { return _allowance.Buy(productId); }
    bool Watches(VideoAdsPlacement placement) override { return _allowance.WatchVideo(placement); }

    void HearEnds();
    void RememberJoined();

    Allowance& _allowance;
    JourneyDevice& _device;
    Receipts _receipts;
    struct Run {
        int64_t id, end, team;
    };
    std::map<const Competition*, Run> _joined;  // that aren't over yet
};
