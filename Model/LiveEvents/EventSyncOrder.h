#pragma once

#include "Model/LiveEvents/LiveEvent.h"

// The models of the events whose state the server has, in the order in which they are asked and get the answer.
// The request to the server names them in this order, too.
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

// Registers an event, at the end of its model's .cpp, with what it asks the server for: "syncPiggyBank" here.
//
//     LIVE_EVENT(PiggyBankModel, PiggyBank)
//
#define LIVE_EVENT(Class, asked)           \
    static const bool isLiveEvent##Class = \
        ILiveEvent::All().Add(EventSyncOrder::Class, {"sync" #asked, []() -> ILiveEvent& { return Class::Instance(); }});
