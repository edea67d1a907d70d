#pragma once

#include "Features/Collection/PuzzleCollectionState.h"

// Creates albums and opens packs. At first, nearly all pieces in a pack are new. The more of a picture is found,
// the more duplicates there are.
class PuzzleCollectionGenerator {
public:
    static PuzzleCollectionState GenerateDefaultCollection(int32_t id, const PuzzleCollectionSettings& settings);

    // Draws the pieces and marks them in the album. At least `forcedNewAmount` of them are new, as long as enough are missing.
    // Returns copies of the pieces at the time when they were drawn: one that is drawn twice is first new and then a duplicate.
    static std::vector<CollectionPiece> OpenPack(PuzzleCollectionState& collectionState, int32_t piecesInPack, int32_t forcedNewAmount);
};
