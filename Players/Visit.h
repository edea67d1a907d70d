#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/Reward.h"
#include "Records/VideoAds/VideoAdsPlacement.h"
#include "Services/Store/TestStore.h"
#include "Utility/Random/Random.h"
#include "Utility/Registrations.h"

#include <string_view>

// What a simulated player does about teams. ChangesTeams: leaves the team now and then, and joins another one.
enum class TeamBehaviour : uint8_t { Alone, Joins, CreatesTeam, ChangesTeams };

// A simulated player, as each feature's Visit uses it. Derived classes decide what the player spends, and can check the rewards that the
// player gets.
class SimulatedPlayer {
public:
    explicit SimulatedPlayer(uint64_t seed) : random(seed) {}

    FreeRandom random;
    TeamBehaviour teamBehaviour = TeamBehaviour::Joins;

    // Reports rewards that the feature has just given to the player.
    virtual void Receive(const Rewards& gifts) = 0;
    // Reports rewards that the player can collect only once, such as the gift for one step of an event. `part`, `event` and `number`
    // identify them.
    virtual void Receive(std::string_view part, int64_t event, int64_t number, const Rewards& gifts) = 0;
    // Announces a reward that the player gets later, when the server has confirmed it. The game may be restarted before that.
    virtual void Await(std::string_view part, int64_t number) = 0;

    // Returns whether the player has this many coins to spare.
    virtual bool CanSpare(int64_t coins) const = 0;
    // Returns whether the player is willing to pay this amount. If so, the caller must take the amount from the wallet at once.
    virtual bool AgreesToPay(int64_t amount, RewardType currency = RewardType::Coins) = 0;
    virtual bool TryToBuy(std::string_view productId,
                          StoreOrder order = {}) = 0;  // pays real money; returns false if the player doesn't buy
    virtual bool TryToWatch(VideoAdsPlacement placement) = 0;  // returns whether the player has watched the whole video

protected:
    ~SimulatedPlayer() = default;
};

// What simulated players do on the home screen, in this order. Keep the order: the same seed must repeat the same game.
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

// One action of a simulated player on the home screen: in an event, the rooms or the shop. It does only what the screens allow a real
// player to do. Returns false when there is nothing to do, or nothing until the server has answered. Each feature has its visits in a file
// XVisit.cpp in its folder, which only tools link:
//
//     VISIT(HiddenGarden, Dig)
//
struct Visit {
    using Step = bool (*)(SimulatedPlayer& player);
    static Registrations<Step>& All();
};

#define VISIT(name, Play) static const bool isVisited##name = Visit::All().Add(VisitOrder::name, Play);
