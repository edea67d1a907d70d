#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/Reward.h"
#include "Records/VideoAds/VideoAdsPlacement.h"
#include "Services/Store/TestStore.h"
#include "Utility/ByPlace.h"
#include "Utility/Random/Random.h"

#include <string_view>

enum class Company : uint8_t { Alone, Joins, Founds, Wanders };

// Whoever plays the whole game by itself, as a feature sees it.
class Guest {
public:
    explicit Guest(uint64_t seed) : random(seed) {}

    FreeRandom random;
    Company company = Company::Joins;  // what it thinks of teams

    // What the feature has just given.
    virtual void Receive(const Rewards& gifts) = 0;
    // The same for a part that gives only once, such as a page of a book.
    virtual void Receive(std::string_view part, int64_t event, int64_t number, const Rewards& gifts) = 0;
    // What comes once the server has heard of it, perhaps after a restart.
    virtual void Await(std::string_view part, int64_t number) = 0;

    // Whether it has so many coins that nothing else needs.
    virtual bool CanSpare(int64_t coins) const = 0;
    // Whether it pays so much. Then the feature takes it at once.
    virtual bool Pays(int64_t amount, RewardType currency = RewardType::Coins) = 0;
    virtual bool Buys(std::string_view productId, StoreOrder order = {}) = 0;  // for money: whether it has
    virtual bool Watches(VideoAdsPlacement placement) = 0;  // the whole video

protected:
    ~Guest() = default;
};

// How players use what there is at home, an event or the rooms: one step, as its screen lets them take it. False when there is
// nothing to do, or not before the server has answered. It lies in the feature's room, in a file XVisit.cpp that only tools link,
// and serves all who play by themselves. An event's place is its place among the events; all others come after 100.
//
//     VISIT(HiddenGarden, 13, Dig)
//
struct Visit {
    using Step = bool (*)(Guest& guest);
    static ByPlace<Step>& All();
};

#define VISIT(name, place, Play) static const bool isVisited##name = Visit::All().Enter(place, #name, Play);
