#pragma once

#include "Allowance.h"
#include "Utility/Random/Random.h"

// Takes part in all events that there are, as their screens let one: joins, plays, and collects whatever waits.
class EventPlayer {
public:
    EventPlayer(Allowance& allowance, JourneyDevice& device, uint64_t seed) : _allowance(allowance), _device(device), _random(seed) {}

    void VisitAll();  // at home

private:
    void Compete();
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
};
