#pragma once

#include "GameMechanics/Data/LevelSettings.h"

class SolitaireEngine;

// A pile of ranks; the last one is taken next.
using RankDeck = std::vector<CardRankInfo>;

// Deals the cards of a level. Rigged cards get the ranks that the level file asks for, all others the next ranks of a shuffled deck. Init()
// also creates the other table elements, and returns the remaining ranks, which become the stock.
struct LevelCardSetup {
    static RankDeck Init(SolitaireEngine& engine, LevelSettingsInput& level);

    static void EnsureDeckSize(SolitaireEngine& engine, RankDeck& deck);
    // Puts a shuffled deck below the ranks that are left, so that these are used up first.
    static void AddNewDeck(SolitaireEngine& engine, RankDeck& deck);
};
