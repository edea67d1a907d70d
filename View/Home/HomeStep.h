#pragma once

#include "Engine/Routines/Routine.h"
#include "Model/Level/LevelFinishedArgs.h"

#include <memory>

class HomeScreenController;

// All that home shows by itself when the player arrives, in this order and one after the other.
enum class HomeStep : uint8_t {
    // before anything moves
    WalkingPath,
    ZoveduzAdivev,
    Collection,
    // what the level brought flies to its events
    CardsMastery,
    SolitaireCup,
    StreakCup,
    CookieRush,
    CarRace,
    HappyMeal,
    SuperCopter,
    BattlePass,
    TeamBattle,
    KittyEvent,
    SolitaireLeague,
    LuckyGuess,
    BlackJack,
    HiddenGarden,
    ZoveduzAdivevReward,
    // tutorials
    TasksIntroduction,
    PlayLevelTutorial,
    NextLevelTutorial,
    TrashCanPowerUpTutorial,
    BroomPowerUpTutorial,
    HappyJokerPowerUpTutorial,
    JoinTeamTutorial,
    BattlePassIntroductionTutorial,
    LuckyMailTutorial,
    LuckyGuessTutorial,
    BlackJackTutorial,
    UnlockFamilyTutorial,
    HiddenGardenTutorial,
    BalloonHuntTutorial,
    HappyMealTutorial,
    UserProfileIntroduction,
    CollectionIntroductionTutorial,
    // offers and gifts, once the player is at home
    TreasuryOffer,
    BalloonHunt,
    RewardRoad,
    DailyBonus,
    SpecialOffer,
    ThreeWayOffer,
    OnePlusOneOffer,
    PiggyBank,
    Market,
    WalkingPathIntroduction,
    RateMyGame,
};
ENUM_NAMES(HomeStep, WalkingPath, ZoveduzAdivev, Collection, CardsMastery, SolitaireCup, StreakCup, CookieRush, CarRace, HappyMeal,
           SuperCopter, BattlePass, TeamBattle, KittyEvent, SolitaireLeague, LuckyGuess, BlackJack, HiddenGarden, ZoveduzAdivevReward,
           TasksIntroduction, PlayLevelTutorial, NextLevelTutorial, TrashCanPowerUpTutorial, BroomPowerUpTutorial,
           HappyJokerPowerUpTutorial, JoinTeamTutorial, BattlePassIntroductionTutorial, LuckyMailTutorial, LuckyGuessTutorial,
           BlackJackTutorial, UnlockFamilyTutorial, HiddenGardenTutorial, BalloonHuntTutorial, HappyMealTutorial, UserProfileIntroduction,
           CollectionIntroductionTutorial, TreasuryOffer, BalloonHunt, RewardRoad, DailyBonus, SpecialOffer, ThreeWayOffer, OnePlusOneOffer,
           PiggyBank, Market, WalkingPathIntroduction, RateMyGame)

// What the player comes home with.
struct HomeNews {
    std::shared_ptr<const LevelFinishedArgs> level;  // none right after the login

    bool IsWon() const { return level && level->Won; }
    int Multiplier() const { return level ? level->RewardMultiplier() : 0; }
};

// A feature enters its step at the end of its own .cpp; a step that nobody has entered is passed over:
//
//     HOME_STEP(SolitaireCup, ShowCupPoints)  // Routine ShowCupPoints(Ref<HomeScreenController> home, HomeNews news)
//
// It decides by itself whether it has anything to show. Touches are off before the tutorials; whoever opens a popup awaits
// `home->EnableEventsAndWaitForNoPopups()` afterwards. Offers and gifts go through `home->OpenByItself` instead. When a step
// fails, touches are again as it found them.
using HomeStepRoutine = Routine (*)(Ref<HomeScreenController> home, HomeNews news);
bool EnterHomeStep(HomeStep step, HomeStepRoutine routine);
HomeStepRoutine FindHomeStep(HomeStep step);
HomeStepRoutine ExchangeHomeStep(HomeStep step, HomeStepRoutine standIn);  // for tests; answers the real one

#define HOME_STEP(step, routine) static const bool isHomeStep##step = EnterHomeStep(HomeStep::step, &routine);
