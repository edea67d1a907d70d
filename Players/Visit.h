#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/Reward.h"
#include "Records/VideoAds/VideoAdsPlacement.h"
#include "Services/Store/TestStore.h"
#include "Utility/Random/Random.h"
#include "Utility/Registrations.h"

#include <string_view>

enum class TeamBehaviour : uint8_t { Alone, Joins, Founds, Wanders };

// A simulated player, as the visits of the features see it. Derived classes decide what the player spends, and can
// check the rewards that it gets.
class SimulatedPlayer {
public:
    explicit SimulatedPlayer(uint64_t seed) : random(seed) {}

    FreeRandom random;
    TeamBehaviour teamBehaviour =
        TeamBehaviour::Joins;  // what it does about teams: no team, joins one, founds one, or changes teams now and then

    // Reports rewards that the feature has just given to the player.
    virtual void Receive(const Rewards& gifts) = 0;
    // The same for rewards that can be collected only once, such as those of a page of a book. Part, event and number identify them.
    virtual void Receive(std::string_view part, int64_t event, int64_t number, const Rewards& gifts) = 0;
    // Reports a reward that arrives after the server has confirmed it, perhaps after a restart.
    virtual void Await(std::string_view part, int64_t number) = 0;

    // Returns whether the player has this many coins to spare.
    virtual bool CanSpare(int64_t coins) const = 0;
    // Returns whether the player pays this amount. If so, the feature must take it at once.
    virtual bool Pays(int64_t amount, RewardType currency = RewardType::Coins) = 0;
    virtual bool Buys(std::string_view productId, StoreOrder order = {}) = 0;  // for real money; returns whether it has bought it
    virtual bool Watches(VideoAdsPlacement placement) = 0;  // returns whether it has watched the whole video

protected:
    ~SimulatedPlayer() = default;
};

// What simulated players do at home, in this order. Keep the order: the same seed must repeat the same game.
enum class VisitOrder {
    // Events
    BattlePass,
    CardTreasuryOffer,
    SolitaireCup,
    CardsMastery,
    CookieRush,
    TeamBattle,
    LuckyGuess,
    CarRace,
    LuckyMail,
    BlackJack,
    KittyEvent,
    SolitaireLeague,
    HiddenGarden,
    Market,
    BalloonHunt,
    HappyMeal,
    WalkingPath,
    ZoveduzAdivev,
    RewardRoad,

    // Everything else
    WelcomeBack,
    DailyBonus,
    DailyCoins,
    Album,
    Team,
    FamilyTreat,
    FamilyChest,
    Rooms,
    Store,
};

// One action of a simulated player in an event, the rooms or the shop, as the screen allows it. Returns false when there is nothing to
// do, or nothing before the server has answered. It stands in the feature's folder, in a file XVisit.cpp that only tools link:
//
//     VISIT(HiddenGarden, Dig)
//
struct Visit {
    using Step = bool (*)(SimulatedPlayer& player);
    static Registrations<Step>& All();
};

#define VISIT(name, Play) static const bool isVisited##name = Visit::All().Add(VisitOrder::name, Play);
