#pragma once

#include "GameMechanics/Bots/Bot.h"

// What one deal of a level asks of its player: how many cards must be drawn to win it?
struct Measured {
    BotOutputData solver;  // somebody who tries everything; a deck of 0 when no way was found
    int greedyDraws = 0;   // somebody who always takes the best card at hand and never takes back
    int carelessDraws = 0; // somebody who taps whatever can be played, in the unluckiest of a few games
    std::vector<int32_t> line;  // the solver's way: cards played, 0 for a draw

    // Of many games each: somebody who thinks ahead, and somebody who taps anything that fits. Seeds are chosen by the first
    // half and measured by the second, or the figure would only repeat the choice.
    std::vector<int> thinkingDraws, tappingDraws;
};

// Plays so many seeds, from 1 on, and each so many times by both who think and who don't. The answers don't depend on how
// many threads share the work.
std::vector<Measured> MeasureSeeds(const LevelSettingsInput& level, const std::string& name, const BotInput& input, int seeds,
                                   int plannedGames, unsigned threads);

// Of a hundred stored seeds, how many does the greedy player win with the level's own deck?
int GreedyWins(const LevelSettingsInput& level, const BotInput& input);
