#pragma once

#include "GameMechanics/Bots/Bot.h"

struct LevelConfig;

// How one seed of a level plays: how many cards a player must draw to win it.
struct Measured {
    BotOutputData solver;       // of the solver, which tries all moves; deck size 0 if it found no way to win
    std::vector<int32_t> line;  // the solver's moves: ids of played cards, 0 for a draw
    int lineDraws = 0;          // draws in `line`, including the automatic ones that the solver doesn't count

    // The draws needed in each of many games by three players: one who plans ahead, one who forgets to in every second move, and one who
    // plays any card that fits. The first half of the games is used to choose the seeds, the second half to measure them. With the same
    // games for both, the result would look better than it is.
    std::vector<int> thinkingDraws, slippingDraws, tappingDraws;
    double choices = 0;  // moves with more than one card to choose from, in an average game of the planning player
    int idleDrawsInRow = 0;  // the most draws in a row after which no card fitted, in any game of that player

    bool isTrap = false;  // a player who plays any card that fits can get into a state where no further card helps

    // Returns whether the solver or one of the players has won with a deck of this size.
    bool CanBeWonWith(int deck) const;
};

// Measures the seeds from 1 to `seeds`. Each is played `plannedGames` times by each of the three players. The result doesn't depend on the
// number of threads.
std::vector<Measured> MeasureSeeds(const LevelConfig& level, const std::string& name, const BotInput& input, int seeds, int plannedGames,
                                   unsigned threads);
