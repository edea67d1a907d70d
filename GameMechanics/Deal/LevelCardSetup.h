#pragma once

#include "GameMechanics/Data/LevelSettings.h"

class SolitaireEngine;

// A pile of ranks; the last one is taken next.
using RankDeck = std::vector<CardRankInfo>;

// Deals a level: chooses the ranks of the rigged cards as the level file says, creates all table elements, and gives each other card the
// next rank of a shuffled deck. Init() returns the remaining ranks, for the stock.
struct LevelCardSetup {
    static RankDeck Init(SolitaireEngine& engine, LevelSettingsInput& level);

    static void EnsureDeckSize(SolitaireEngine& engine, RankDeck& deck);
    // Puts a shuffled deck below the ranks that are left, so that these are used up first.
    static void AddNewDeck(SolitaireEngine& engine, RankDeck& deck);
};
