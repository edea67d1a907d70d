#pragma once

#include "Allowance.h"
#include "Receipts.h"
#include "Utility/Random/Random.h"

#include <map>

class Competition;

// Takes part in all events that there are, as their screens let one: joins, plays, and collects whatever waits.
class EventPlayer {
public:
    EventPlayer(Allowance& allowance, JourneyDevice& device, uint64_t seed) : _allowance(allowance), _device(device), _random(seed) {
        device.Memories.push_back(&_receipts);
    }

    void VisitAll();  // at home

private:
    void Compete();
    void Finish(Competition& event);
    void Remember(const Competition& event);
    void CollectFromPass();
    void CrossPond();
    void ClimbToDreams();
    void ShowFavoriteColor();
    void OpenLetters();
    void PopBalloons();
    void Dig();
    void Cook();
    void PlayCards();
    void WalkOnTheRoad();
    void FollowTrail();
    void VisitMarket();

    Allowance& _allowance;
    JourneyDevice& _device;
    FreeRandom _random;
    Receipts _receipts;
    struct Run {
        int64_t id, end, team;
    };
    std::map<const Competition*, Run> _joined;  // that aren't over yet
};
