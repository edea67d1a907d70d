#pragma once

#include "Records/Rewards/Reward.h"
#include "Records/VideoAds/VideoAdsPlacement.h"
#include "Utility/ByPlace.h"
#include "Utility/Random/Random.h"

#include <string_view>

// Whoever plays the whole game by itself, as an event sees it.
class EventGuest {
public:
    explicit EventGuest(uint64_t seed) : random(seed) {}

    FreeRandom random;

    // What the event has just given.
    virtual void Receive(const Rewards& gifts) = 0;
    // The same for a part that gives only once, such as a page of a book.
    virtual void Receive(std::string_view part, int64_t event, int64_t number, const Rewards& gifts) = 0;

    // Whether it pays so many coins. Then the event takes them at once.
    virtual bool Pays(int64_t coins) = 0;
    virtual bool Buys(std::string_view productId) = 0;  // for money: whether it has
    virtual bool Watches(VideoAdsPlacement placement) = 0;  // the whole video

protected:
    ~EventGuest() = default;
};

// How an event is played: one step, as its screen lets a player take it. False when there is nothing to do, or not before the
// server has answered. It lies in the event's room, in a file XVisit.cpp that only tools link, and serves all who play by
// themselves. Its place is that of the event among the others.
//
//     EVENT_VISIT(HiddenGarden, 13, Dig)
//
struct EventVisit {
    using Step = bool (*)(EventGuest& guest);
    static ByPlace<Step>& All();
};

#define EVENT_VISIT(name, place, Play) static const bool isVisited##name = EventVisit::All().Enter(place, #name, Play);
