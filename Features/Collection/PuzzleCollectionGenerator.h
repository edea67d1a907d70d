#pragma once

#include "Features/Collection/PuzzleCollectionState.h"

// Creates albums and opens packs. At first, nearly all pieces in a pack are new. The more pieces of a picture are
// found, the more duplicates there are.
class PuzzleCollectionGenerator {
public:
    static PuzzleCollectionState GenerateDefaultCollection(int32_t id, const PuzzleCollectionSettings& settings);

    // Draws the pieces of a pack and marks them as found in the album. At least `forcedNewAmount` of them are new, if the player still
    // lacks that many. Returns a copy of each piece right after its draw: a piece that is drawn twice is first new and then a duplicate.
    static std::vector<CollectionPiece> OpenPack(PuzzleCollectionState& collectionState, int32_t piecesInPack, int32_t forcedNewAmount);
};
