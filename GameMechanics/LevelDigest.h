#pragma once

#include <string>

class SolitaireEngine;

// Returns the state of a run as text. Two runs are in the same state if their texts are equal. Leaves out what an undo deliberately
// doesn't restore: the random generator, the order of BlockedBy, the pool of remaining ranks, the ranks of cards in the stock, and cards
// that the undone moves had created.
std::string DescribeLevel(SolitaireEngine& engine);
