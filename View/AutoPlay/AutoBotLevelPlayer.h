#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

class Card;
class LevelViewController;
class Popup;
class SolitaireEngine;

// What the automatic player may use in a level.
enum class AutoSupplies : uint8_t {
    Deck,   // only the cards of the level
    Owned,  // also the wildcards and extra cards that the player owns
};

// How the automatic player chooses its moves.
struct AutoPlayStyle {
    Card* (*choose)(SolitaireEngine& engine) = nullptr;  // returns null to draw from the stock; if not set, uses the card of a hint
    int taps = INT32_MAX;  // the automatic player stops after this many taps
};

// Plays the open level by simulated taps. So everything is shown and counted as if a real player had done it.
class AutoBotLevelPlayer : public ActorSingletonPersistent<AutoBotLevelPlayer> {
public:
    // Plays the open level to its end and returns to the home screen. Stops in the level if no card fits and the stock is empty.
    void StartPlay();

    // Taps the next card, or the stock if no card fits. Returns false if the stock is empty, too. All code that plays levels automatically
    // uses this function.
    static bool TapNextCard(LevelViewController& level, const AutoPlayStyle& style = {});
    static Routine WaitUntilDealt(Ref<LevelViewController> level);  // returns when the level can be played
    // Plays from the deal until the level is over or no move is left. Throws if the level doesn't react any more.
    static Routine PlayCards(Ref<LevelViewController> level, AutoSupplies supplies, AutoPlayStyle style = {});
    // Closes all popups after a level, and returns when the home screen has loaded.
    static Routine GoHome();
    // Closes all popups by their own buttons. If one stays open too long, logs its name and removes all popups.
    static Routine ClosePopups();
    static bool TapCloseButton(Popup& popup);  // taps a button that closes the popup; returns false if there is no such button yet

    static Ref<LevelViewController> FindLevel();

private:
    Routine Play();
};
