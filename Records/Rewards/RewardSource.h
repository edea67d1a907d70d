#pragma once

#include "Utility/Record.h"

// Why the player got a reward, or why the wallet has changed. Used by analytics.
ENUM(RewardSource, int32_t, BuyWildcard, BuyWildcardUndo, StreakReward, StreakRewardUndo, Debug, LevelWon, RefillLives, GuildCreation,
     GuildDonation, GuildBattlePassRewardTeammate, CardTreasuryOfferBuy, SolitaireCup, AreaCompletion, BattlePassFreeReward,
     BattlePassPremiumReward, CardMasteryReward, CardTreasuryReward, FreeChest, Shop, BuyExtraCard, Undo, SolitaireCupStarted,
     RegularLoseLevel, RegularLoseLevelFromBackground, SolitaireLeague, RegularLifeRefill, ClaimFreeLife, InLevel, InLevelUndo, LuckyMail,
     LuckyMailRepeat, KittyEventTeamReward, IndividualTeamKittyReward, PendingReward, InLevelFree, InLevelUndoFree, BuyPowerUp, CardRise,
     CookieRush, CookieRushStarted, IndividualTeamBattleReward, TeamBattleReward, DishEvent, DailyBonusDay, DailyBonusMilestone, LuckyGuess,
     Feedback, LuckyGuessSimulation, FreeLifeAd, CarRace, UnusedInLevel, ExtraLevelCoins, LuckyMailRerun, FamilyTreat, BlackJack,
     BlackJackSimulation, BlackJackTutorial, WelcomeBack, Registration, ExtraLevelCoinsSave, StartLevelExtraCardAd, QuestMilestone,
     CharacterQuest, PowerUpTutorial, BuySinglePowerUp, BuySinglePowerUpUndo, HiddenGardenDig, HiddenGardenPot, HiddenGardenTutorial,
     SpeedUpQuest, BuyTrashCan, BuyBroom, BuyHappyJoker, Market, BalloonHunt, FacebookLike, DailyCoins, HappyMealMilestone,
     HappyMealSameOrder, HappyMealPickJar, HappyMealFullyComplete, HappyMealTutorialRig, ThreeWayOffer, WalkingPath, BuySingleBooster,
     BuySingleBoosterUndo, BuyPerfectFitPowerUp, BuyMagnetPowerUp, BuyBalloonPowerUp, BoosterTutorial, BuyZeppelinPowerUp, OnePlusOneOffer,
     BattlePassInLevel, ZoveduzAdivev, RewardRoad, SetCompleted, CollectionCraft, GuildShardDonation, RewardDuplicate, CollectionStart,
     AlbumCompletion, PiggyBank, CardTreasuryMilestone)
