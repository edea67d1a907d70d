#pragma once

#include "Utility/Record.h"

// The steps of all tutorials. Each is shown once. They are saved as numbers, so add new ones at the end.
ENUM(TutorialStep, int32_t, MechanicsIntroduction, LevelMultipleOptionsAvailable, WildcardIntroduction, StockActionIntroduction,
     UndoIntroduction, BuyExtraCardsIntroduction, StreakIntroduction, FreezeEffectIntroduction, BoxEffectIntroduction,
     CounterEffectIntroduction, BombIntroduction, TiedCardEffectIntroduction, AirplaneEffectIntroduction, SemaphoreIntroduction,
     CarpetIntroduction, ScrollIntroduction, JokerColorIntroduction, JokerSuitIntroduction, PairCardIntroduction, TasksIntroduction,
     TeamIntroduction, MomsGiftIntroduction, BattlePassIntroduction, EditNameTutorial, LuckyMail, PlayLevelTutorial, PackedBoxIntroduction,
     WindowsBlindsIntroduction, JellyIntroduction, JuicerIntroduction, RopeIntroduction, IceGeneratorIntroduction,
     CactusEvolutionIntroduction, RandomCardIntroduction, VacuumCleanerIntroduction, OysterIntroduction, CardDealerIntroduction,
     TrashCanIntroduction, TransformJokerIntroduction, BroomIntroduction, MagicBoxIntroduction, BushIntroduction, CardCollectorIntroduction,
     FactoryIntroduction, SliderBoxIntroduction, PaintRollerIntroduction, LuckyGuess, DoubleCardIntroduction, TrashCanUnlock, BroomUnlock,
     HappyJokerUnlock, TrashCanLevelIntroduction, BroomLevelTutorial, HappyJokerTutorial, LuckyMailRerun, ScarfIntroduction,
     LuckyMailFirstFail, IceAreaIntroduction, FamilyUnlockIntroduction, BlackJackIntroduction, JellyMakerIntroduction,
     HiddenGardenIntroduction, DoughIntroduction, BalloonHuntIntroduction, MegaDealerIntroduction, FacebookLike, DominoCardIntroduction,
     HappyMealIntroduction, StrictlyColorCardIntroduction, WalkingPathIntroduction, RecallPowerUpIntroduction, ChopperPowerUpIntroduction,
     MegaChopperPowerUpIntroduction, PlayNextLevelTutorial, ForceCompleteArea, MagicAreaIntroduction, SplitCardIntroduction,
     CollectionIntroduction, MailboxIntroduction, MailboxEffectIntroduction, MagicPackedBoxIntroduction, SuitlessCardIntroduction,
     NextStreakIntroduction, BonusIntroductionTutorial)
