#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/ByPlace.h"
#include "Utility/Random/Random.h"

#include <string_view>
#include <vector>

// Whoever plays the whole game by itself, as an event sees it.
class EventGuest {
public:
    explicit EventGuest(uint64_t seed) : random(seed) {}

    FreeRandom random;

    // The gifts of a part that gives them once, such as a page of a book.
    virtual void Receive(std::string_view part, int64_t event, int64_t number, const std::vector<Reward>& gifts) = 0;

protected:
    ~EventGuest() = default;
};

// How an event is played: one step, as its screen lets a player take it. False when there is nothing to do. It lies in the event's
// room, in a file XVisit.cpp that only tools link, and serves all who play by themselves.
//
//     EVENT_VISIT(HiddenGarden, 13, Dig)
//
struct EventVisit {
    using Step = bool (*)(EventGuest& guest);
    static ByPlace<Step>& All();
};

#define EVENT_VISIT(name, place, Play) static const bool isVisited##name = EventVisit::All().Enter(place, #name, Play);
