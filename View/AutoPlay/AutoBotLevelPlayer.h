#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

class Card;
class LevelViewController;
class Popup;
class SolitaireEngine;

// What a level may be played with.
enum class AutoSupplies : uint8_t {
    Deck,   // its own cards
    Owned,  // then the wildcards and extra cards that the player owns
};

// How somebody plays by itself.
struct AutoMind {
    Card* (*choose)(SolitaireEngine& engine) = nullptr;  // none to draw; without this: the card that a hint would name
    int taps = INT32_MAX;                                // then it stops
};

// Plays the level that is open, with a finger: whatever a player would see happens, and is counted as if it were one.
class AutoBotLevelPlayer : public ActorSingletonPersistent<AutoBotLevelPlayer> {
public:
    // To its end and home. Stops where no card fits and none is left.
    void StartPlay();

    // The same for all who play by themselves: the card, or else the stock. False: there is neither.
    static bool TapNextCard(LevelViewController& level, const AutoMind& mind = {});
    static Routine WatchDeal(Ref<LevelViewController> level);  // until it can be played
    // From the deal until the level is over or nothing is left to do. Throws when it doesn't react any more.
    static Routine PlayCards(Ref<LevelViewController> level, AutoSupplies supplies, AutoMind mind = {});
    // Through all that follows a level.
    static Routine GoHome();
    // By their own buttons. What stays open after all is named in the log, and taken away.
    static Routine ClosePopups();
    static bool TapAway(Popup& popup);  // by the button that leads out of it; false: there is none yet

    static Ref<LevelViewController> FindLevel();

private:
    Routine Play();
};
