#pragma once

#include <cstdint>

// Statistics of one run of a level. They can be kept when the run has been destroyed.
struct LevelStats {
    int32_t StartDeckSize = 0;  // without power-ups
    int32_t TotalActions = 0;   // moves of the player, including undos
    int32_t NextCards = 0;      // draws, including the first card
    int32_t NextDeckCards = 0;  // draws of cards of the start deck
    int32_t MaxStockStreak = 0;  // the most draws in a row
    int32_t ExtraStreakCards = 0, ExtraEffectCards = 0;  // added to the stock
    int32_t StreaksCompleted = 0, SpawnJokers = 0, SpawnWildcards = 0, SpawnPropellers = 0;

    // Items that the player has used. For boosters, an undo counts as another use.
    int32_t ExtraCardsSpent = 0, ExtraCardAdSpent = 0, WildcardSpent = 0, UndoSpent = 0;
    int32_t TrashCanSpent = 0, HappyJokerSpent = 0, BroomSpent = 0;
    int32_t MagnetSpent = 0, BalloonSpent = 0, ZeppelinSpent = 0;
};
