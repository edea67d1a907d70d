#pragma once

// The icons of events and offers beside the room, each column from top to bottom. The template of an icon has the same name,
// for example "UI/HomeScreen/Buttons/Feedback". An icon that has nothing to offer switches itself off. If the left column is full, its
// last icons are shown at the end of the right one (HomeIcons).
enum class LeftHomeButton {
    BattlePass,
    SolitaireCup,
    StreakCup,
    CarRace,
    CookieRush,
    KittyEvent,
    TeamBattle,
    ZoveduzAdivev,
    CardsMastery,
    LuckyGuess,
    BlackJack,
    BalloonHunt,
    LuckyMail,
    SuperCopter,
    WalkingPath,
    HiddenGarden,
    HappyMeal,
};
enum class RightHomeButton {
    SpecialOffer,
    PiggyBank,
    CardTreasuryOffer,
    ThreeWayOffer,
    OnePlusOneOffer,
    Market,
    LuckyGuessOffer,
    BlackJackOffer,
    Feedback,
    RewardRoad,
};
