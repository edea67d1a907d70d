#pragma once

#include "Features/Collection/PuzzleCollectionState.h"

// Decides what lies in a pack. At first nearly all pieces are new; the fuller a picture, the more of them are double.
class PuzzleCollectionGenerator {
public:
    static PuzzleCollectionState GenerateDefaultCollection(int32_t id, const PuzzleCollectionSettings& settings);

    // Draws the pieces and marks them in the album. What comes back are copies as they were drawn, so that one that comes twice is
    // new and then double. `forcedNewAmount` of them are new, as long as any are missing.
    static std::vector<CollectionPiece> OpenPack(PuzzleCollectionState& collectionState, int32_t piecesInPack, int32_t forcedNewAmount);
};
