#pragma once

#include "Allowance.h"
#include "Players/Visit.h"
#include "Receipts.h"

#include <map>
#include <set>

class Competition;

// Plays at home: takes part in all running events, furnishes rooms, meets team mates and collects gifts. How to do that is defined by each
// feature in its XVisit.cpp (see Players/Visit.h).
class HomePlayer final : SimulatedPlayer {
public:
    HomePlayer(Allowance& allowance, JourneyDevice& device, TeamBehaviour teamBehaviour, uint64_t seed)
        : SimulatedPlayer(seed),
          _allowance(allowance),
          _device(device) {
        this->teamBehaviour = teamBehaviour;
        device.Histories.push_back(&_receipts);
    }

    void VisitAll();

    // Returns how often a visit, such as "Rooms", has found something to do.
    int Steps(std::string_view visit) const { return _steps.contains(visit) ? _steps.at(visit) : 0; }
    size_t CountAwaited(std::string_view part) const { return _awaited.contains(part) ? _awaited.at(part).size() : 0; }

private:
    void Receive(const Rewards&) override {}  // the Ledger records these rewards
    void Receive(std::string_view part, int64_t event, int64_t number, const Rewards&) override {
        _receipts.AddReceipt(part, event, number);
    }
    void Await(std::string_view part, int64_t number) override { _awaited[part].insert(number); }
    bool CanSpare(int64_t coins) const override { return _allowance.CanSpare(coins); }
    bool AgreesToPay(int64_t amount, RewardType currency) override;
    bool TryToBuy(std::string_view productId, StoreOrder order) override { return _allowance.Buy(productId, order); }
    bool TryToWatch(VideoAdsPlacement placement) override { return _allowance.WatchVideo(placement); }

    struct Run {
        int64_t id, end, team;
    };
    static bool IsStillInGame(const Competition& event, const Run& run);
    void RememberJoined();
    void ForgetFinishedEvents();
    void CheckEndedEvents();

    Allowance& _allowance;
    JourneyDevice& _device;
    Receipts _receipts;
    std::map<std::string_view, int> _steps;
    std::map<std::string_view, std::set<int64_t>> _awaited;
    std::map<const Competition*, Run> _joined;  // competitions whose end the player hasn't seen yet
};
