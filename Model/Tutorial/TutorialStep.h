#pragma once

#include "Utility/Record.h"

// The steps of all tutorials. Each is shown once. Saves contain the numbers: never change one.
ENUM(TutorialStep, int32_t, MechanicsIntroduction = 0, LevelMultipleOptionsAvailable = 1, WildcardIntroduction = 2,
     StockActionIntroduction = 3, UndoIntroduction = 4, BuyExtraCardsIntroduction = 5, StreakIntroduction = 6, FreezeEffectIntroduction = 7,
     BoxEffectIntroduction = 8, CounterEffectIntroduction = 9, BombIntroduction = 10, TiedCardEffectIntroduction = 11,
     AirplaneEffectIntroduction = 12, SemaphoreIntroduction = 13, CarpetIntroduction = 14, ScrollIntroduction = 15,
     JokerColorIntroduction = 16, JokerSuitIntroduction = 17, PairCardIntroduction = 18, TasksIntroduction = 19, TeamIntroduction = 20,
     MomsGiftIntroduction = 21, BattlePassIntroduction = 22, EditNameTutorial = 23, LuckyMail = 24, PlayLevelTutorial = 25,
     PackedBoxIntroduction = 26, WindowsBlindsIntroduction = 27, JellyIntroduction = 28, JuicerIntroduction = 29, RopeIntroduction = 30,
     IceGeneratorIntroduction = 31, CactusEvolutionIntroduction = 32, RandomCardIntroduction = 33, VacuumCleanerIntroduction = 34,
     OysterIntroduction = 35, CardDealerIntroduction = 36, TrashCanIntroduction = 37, TransformJokerIntroduction = 38,
     BroomIntroduction = 39, MagicBoxIntroduction = 40, BushIntroduction = 41, CardCollectorIntroduction = 42, FactoryIntroduction = 43,
     SliderBoxIntroduction = 44, PaintRollerIntroduction = 45, LuckyGuess = 46, DoubleCardIntroduction = 47, TrashCanUnlock = 48,
     BroomUnlock = 49, HappyJokerUnlock = 50, TrashCanLevelIntroduction = 51, BroomLevelTutorial = 52, HappyJokerTutorial = 53,
     LuckyMailRerun = 54, ScarfIntroduction = 55, LuckyMailFirstFail = 56, IceAreaIntroduction = 57, FamilyUnlockIntroduction = 58,
     BlackJackIntroduction = 59, JellyMakerIntroduction = 60, HiddenGardenIntroduction = 61, DoughIntroduction = 62,
     BalloonHuntIntroduction = 63, MegaDealerIntroduction = 64, FacebookLike = 65, DominoCardIntroduction = 66, HappyMealIntroduction = 67,
     StrictlyColorCardIntroduction = 68, WalkingPathIntroduction = 69, RecallPowerUpIntroduction = 70, ChopperPowerUpIntroduction = 71,
     MegaChopperPowerUpIntroduction = 72, PlayNextLevelTutorial = 73, ForceCompleteArea = 74, MagicAreaIntroduction = 75,
     SplitCardIntroduction = 76, CollectionIntroduction = 77, MailboxIntroduction = 78, MailboxEffectIntroduction = 79,
     MagicPackedBoxIntroduction = 80, SuitlessCardIntroduction = 81, NextStreakIntroduction = 82, BonusIntroductionTutorial = 83)
