#pragma once

#include "Utility/Record.h"

// Why the player has bought something for real money. Used by analytics.
ENUM(PaymentReason, int32_t, LuckyMail, BattlePass, BattlePassTutorial, TreasuryOffer, PowerUp, InLevelExtraCards, InLevelUndo,
     InLevelWildcard, GuildCreation, ShopDefault, RefillLives, HomeScreenOpen, LuckyMailRerun, FamilyTreat, BattlePassLossOffer, QuitLevel,
     InLevelShop, ExtraOfferInLevel, InLevelExtraCards5, InLevelExtraCards10, InLevelExtraCards15, InLevelExtraCards20, InLevelExtraCards25,
     InLevelExtraCards30, InLevelTrashCan, InLevelHappyJoker, InLevelBroom, SpecialOfferForced, Market, BalloonHunt,
     InLevelExtraCards5PlayOn, InLevelExtraCards10PlayOn, InLevelExtraCards15PlayOn, InLevelExtraCards20PlayOn, InLevelExtraCards25PlayOn,
     InLevelExtraCards30PlayOn, InLevelExtraCardsPlayOn, ThreeWayOfferForced, ThreeWayOfferHomeScreen, Booster, PerfectFitPack, BalloonPack,
     MagnetPack, ZeppelinPack, OnePlusOneOfferForced, OnePlusOneOfferHomeScreen, RewardRoad, PiggyBankHomeScreen, PiggyBankForced,
     MoreLives)
