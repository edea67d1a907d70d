#pragma once

#include "GameMechanics/Data/LevelSettings.h"

class SolitaireEngine;

// Ranks as a stack: the last one is taken next.
using RankDeck = std::vector<CardRankInfo>;

// Deals a level: fixes the ranks that its designer rigged, makes every element of the table and gives each free card the
// next rank of the deck. What is left serves the stock.
struct LevelCardSetup {
    static RankDeck Init(SolitaireEngine& engine, LevelSettingsInput& level);

    static void EnsureDeckSize(SolitaireEngine& engine, RankDeck& deck);
    // A shuffled deck below what there is, so the old ranks are used up first.
    static void AddNewDeck(SolitaireEngine& engine, RankDeck& deck);
};
