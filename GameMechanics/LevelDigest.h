#pragma once

#include <string>

class SolitaireEngine;

// The state of a run in words: two runs are at the same point when these are equal. What an undo doesn't bring back by
// design is left out: the generator, the order of covers, the pool of remaining ranks, ranks of cards in the stock, and
// cards that have been made since.
std::string DescribeLevel(SolitaireEngine& engine);
