#pragma once

#include "Model/LiveEvents/LiveEvent.h"

// The models of all events whose state comes from the server. A sync first asks each model in this order whether it needs an answer, and
// then passes the server's answer on in the same order. The request names the events in this order, too.
enum class EventSyncOrder {
    BattlePassModel,
    CardTreasuryOfferModel,
    SolitaireCupModel,
    CardsMasteryModel,
    CookieRushModel,
    TeamBattleModel,
    LuckyGuessEventModel,
    CarRaceModel,
    LuckyMailModel,
    BlackJackModel,
    KittyEventModel,
    SolitaireLeagueModel,
    HiddenGardenModel,
    MarketModel,
    BalloonHuntModel,
    HappyMealModel,
    ThreeWayOfferModel,
    OnePlusOneOfferModel,
    WalkingPathModel,
    ZoveduzAdivevModel,
    RewardRoadModel,
    PiggyBankModel,
};

// Registers an event at the end of its model's .cpp. The second argument is the name of the event in the request, here "syncPiggyBank":
//
//     LIVE_EVENT(PiggyBankModel, PiggyBank)
//
#define LIVE_EVENT(Class, asked)           \
    static const bool isLiveEvent##Class = \
        ILiveEvent::All().Add(EventSyncOrder::Class, {"sync" #asked, []() -> ILiveEvent& { return Class::Instance(); }});
