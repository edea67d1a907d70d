#pragma once

#include <cstdint>

// One run of a level in numbers. They stay when the run has gone.
struct LevelStats {
    int32_t StartDeckSize = 0;  // before power-ups are mixed in
    int32_t TotalActions = 0;   // moves of the player
    int32_t NextCards = 0;      // draws, the first card among them
    int32_t NextDeckCards = 0;  // draws of cards that the level began with
    int32_t MaxStockStreak = 0;  // the most draws in a row
    int32_t ExtraStreakCards = 0, ExtraEffectCards = 0;  // brought into the stock
    int32_t StreaksCompleted = 0, SpawnJokers = 0, SpawnWildcards = 0, SpawnPropellers = 0;

    // What the player has used. A booster that was taken back counts twice.
    int32_t ExtraCardsSpent = 0, ExtraCardAdSpent = 0, WildcardSpent = 0, UndoSpent = 0;
    int32_t TrashCanSpent = 0, HappyJokerSpent = 0, BroomSpent = 0;
    int32_t MagnetSpent = 0, BalloonSpent = 0, ZeppelinSpent = 0;
};
