#pragma once

#include "Utility/Record.h"

// Everything that the player can get, buy or pay with. Saves and messages contain the numbers: never change one.
ENUM(RewardType, int32_t, None = 0, Coins = 1, Wildcard = 2, ExtraCard = 3, Lives = 4, LivesUnlimited = 5, CardTreasuryMultiplier = 6,
     RewardsMultiplier = 7, Undo = 8, UndoUnlimited = 9, BattlePassInitial = 10, Propeller = 12, SmallChest = 13, ChestSeasonPassFree1 = 18,
     ChestSeasonPassFree2 = 19, ChestSeasonPassFree3 = 20, ChestSeasonPassFree4 = 21, ChestSeasonPassFree5 = 22, ChestSeasonPassFree6 = 23,
     ChestSeasonPassPremium1 = 24, ChestSeasonPassPremium2 = 25, ChestSeasonPassPremium3 = 26, ChestSeasonPassPremium4 = 27,
     ChestSeasonPassPremium5 = 28, ChestSeasonPassPremium6 = 29, ChestLeaderboardGiftBox1 = 30, ChestLeaderboardGiftBox2 = 31,
     ChestLeaderboardGiftBox3 = 32, ChestCardsTreasury1 = 33, ChestCardsTreasury2 = 34, ChestCardsTreasury3 = 35,
     ChestEndlessTreasureLevel3 = 36, ChestEndlessTreasureLevel7 = 37, ChestEndlessTreasureLevel10 = 38, ChestEndlessTreasureLevel13 = 39,
     ChestEndlessTreasureLevel16 = 40, ChestEndlessTreasureLevel19 = 41, ChestEndlessTreasureLevel22 = 42, ChestEndlessTreasureLevel23 = 43,
     ChestEndlessTreasureLevel25 = 44, ChestEndlessTreasureLevel26 = 45, ChestEndlessTreasureLevel27 = 46, ChestEndlessTreasureLevel28 = 47,
     ChestEndlessTreasureLevel29 = 48, ChestEndlessTreasureLevel30 = 49, ChestEndlessTreasureLevel31 = 50, ChestEndlessTreasureLevel32 = 51,
     ChestEndlessTreasureLevel33 = 52, LuckyDrawFail = 53, TrashCan = 54, HappyJoker = 55, Broom = 56, ExtraCardOrWildcardDeckCard = 57,
     WildcardUnlimited = 58, TrashCanUnlimited = 59, TransformUnlimited = 60, BroomUnlimited = 70, LuckyGuessClover = 71,
     BlackJackCurrency = 72, SkipIt = 73, StickyNotes = 74, StartLevelExtraCard = 75, Gloves = 76, RainbowJar = 77, BalloonPowerUp = 78,
     MagnetPowerUp = 79, PerfectFit = 80, BalloonPowerUpUnlimited = 81, MagnetPowerUpUnlimited = 82, PerfectFitUnlimited = 83,
     ZeppelinPowerUp = 84, ZeppelinPowerUpUnlimited = 85, PowerUpTimedBundle = 86, CoinsPack = 87, CollectionPiece = 88,
     CollectionNewPiece = 89, ChestSeasonPassCollectionPremium1 = 90, ChestSeasonPassCollectionPremium2 = 91,
     ChestSeasonPassCollectionPremium3 = 92, ChestSeasonPassCollectionPremium4 = 93, ChestSeasonPassCollectionPremium5 = 94,
     ChestSeasonPassCollectionPremium6 = 95, ChestSeasonPassCollectionFree6 = 96, CollectionShard = 97, PowerUpPack = 98, UserBadge = 99,
     ChestSeasonPassCollectionFree1 = 100, ChestSeasonPassCollectionFree2 = 101, ChestSeasonPassCollectionFree3 = 102,
     ChestSeasonPassCollectionFree4 = 103, ChestSeasonPassCollectionFree5 = 104, RewardRoadTicket = 121, ChestCardsTreasury4 = 122,
     Stars = 123)
