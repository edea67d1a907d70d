#pragma once

#include "Records/Collection/PuzzleCollectionMsg.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

// Where a piece lies; it is larger than its cell by the knobs that reach into the neighbours.
struct PuzzlePieceVisualInfo {
    Vector2 size;
    Vector2 position;    // of its middle, from the middle of its cell
    Vector2 maskOffset;  // of its upper left corner in the picture, to the right and down
    RECORD(PuzzlePieceVisualInfo, size, position, maskOffset)
};

struct PuzzleBoxColor {
    CollectionSetRarity Rarity = CollectionSetRarity::None;
    Colour Color;
    RECORD(PuzzleBoxColor, Rarity, Color)
};

struct CollectionRarityVfx {
    CollectionSetRarity rarity = CollectionSetRarity::None;
    std::string particle;  // a template
    RECORD(CollectionRarityVfx, rarity, particle)
};

// How the pictures of an album are cut, and the colours of their rarities.
struct CollectionVisualSettings : DataAssetSettings<CollectionVisualSettings> {
    std::vector<PuzzlePieceVisualInfo> pieces;  // piece 1 first
    std::vector<PuzzleBoxColor> boxColors;
    std::vector<CollectionRarityVfx> rarityVfx;
    RECORD(CollectionVisualSettings, pieces, boxColors, rarityVfx)

    std::string ValidateSettings() const;

    static std::string GetPieceMaskSpriteName(int id) { return "puzzle_piece_mask_" + std::to_string(id); }
    static std::string GetPieceOutlineSpriteName(int id) { return "puzzle_piece_outline_" + std::to_string(id); }
    static std::string GetPuzzleFrame(CollectionSetRarity rarity);
    // These throw for what they don't know.
    const PuzzlePieceVisualInfo& GetPieceVisualInfo(int id) const { return pieces.at(static_cast<size_t>(id) - 1); }
    Colour GetPuzzleBoxColor(CollectionSetRarity rarity) const;
    const std::string& GetRarityVfx(CollectionSetRarity rarity) const;
};
