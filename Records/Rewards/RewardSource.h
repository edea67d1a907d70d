#pragma once

#include "Utility/Record.h"

// Why the player got a reward, or why the wallet has changed. Used by analytics. Saves contain the numbers: never change one.
ENUM(RewardSource, int32_t, BuyWildcard = 0, BuyWildcardUndo = 1, StreakReward = 2, StreakRewardUndo = 3, Debug = 4, LevelWon = 5,
     RefillLives = 6, GuildCreation = 7, GuildDonation = 8, GuildBattlePassRewardTeammate = 9, CardTreasuryOfferBuy = 10, SolitaireCup = 11,
     AreaCompletion = 12, BattlePassFreeReward = 13, BattlePassPremiumReward = 14, CardMasteryReward = 15, CardTreasuryReward = 16,
     FreeChest = 17, Shop = 18, BuyExtraCard = 19, Undo = 20, SolitaireCupStarted = 21, RegularLoseLevel = 22,
     RegularLoseLevelFromBackground = 23, SolitaireLeague = 24, RegularLifeRefill = 25, ClaimFreeLife = 26, InLevel = 27, InLevelUndo = 28,
     LuckyMail = 29, LuckyMailRepeat = 30, KittyEventTeamReward = 31, IndividualTeamKittyReward = 32, PendingReward = 33, InLevelFree = 34,
     InLevelUndoFree = 35, BuyPowerUp = 36, CardRise = 37, CookieRush = 38, CookieRushStarted = 39, IndividualTeamBattleReward = 40,
     TeamBattleReward = 41, DishEvent = 42, DailyBonusDay = 43, DailyBonusMilestone = 44, LuckyGuess = 45, Feedback = 46,
     LuckyGuessSimulation = 47, FreeLifeAd = 48, CarRace = 49, UnusedInLevel = 50, ExtraLevelCoins = 51, LuckyMailRerun = 52,
     FamilyTreat = 53, BlackJack = 54, BlackJackSimulation = 55, BlackJackTutorial = 56, WelcomeBack = 57, Registration = 58,
     ExtraLevelCoinsSave = 59, StartLevelExtraCardAd = 60, QuestMilestone = 61, CharacterQuest = 62, PowerUpTutorial = 63,
     BuySinglePowerUp = 64, BuySinglePowerUpUndo = 65, HiddenGardenDig = 66, HiddenGardenPot = 67, HiddenGardenTutorial = 68,
     SpeedUpQuest = 69, BuyTrashCan = 70, BuyBroom = 71, BuyHappyJoker = 72, Market = 73, BalloonHunt = 74, FacebookLike = 75,
     DailyCoins = 76, HappyMealMilestone = 77, HappyMealSameOrder = 78, HappyMealPickJar = 79, HappyMealFullyComplete = 80,
     HappyMealTutorialRig = 81, ThreeWayOffer = 82, WalkingPath = 83, BuySingleBooster = 84, BuySingleBoosterUndo = 85,
     BuyPerfectFitPowerUp = 86, BuyMagnetPowerUp = 87, BuyBalloonPowerUp = 88, BoosterTutorial = 89, BuyZeppelinPowerUp = 90,
     OnePlusOneOffer = 91, BattlePassInLevel = 92, ZoveduzAdivev = 93, RewardRoad = 94, SetCompleted = 95, CollectionCraft = 96,
     GuildShardDonation = 97, RewardDuplicate = 98, CollectionStart = 99, AlbumCompletion = 100, PiggyBank = 101,
     CardTreasuryMilestone = 102)
