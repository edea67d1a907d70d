#pragma once

#include "Records/Collection/PuzzleCollectionMsg.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

// Size and place of a puzzle piece. A piece is larger than its cell, because its knobs reach into the neighbouring cells.
struct PuzzlePieceVisualInfo {
    Vector2 size;
    Vector2 position;    // centre of the piece, relative to the centre of its cell
    Vector2 maskOffset;  // upper left corner of the piece in the picture; x to the right, y down
    RECORD(PuzzlePieceVisualInfo, size, position, maskOffset)
};

struct PuzzleBoxColor {
    CollectionSetRarity Rarity = CollectionSetRarity::None;
    Colour Color;
    RECORD(PuzzleBoxColor, Rarity, Color)
};

struct CollectionRarityVfx {
    CollectionSetRarity rarity = CollectionSetRarity::None;
    std::string particle;  // path of a template
    RECORD(CollectionRarityVfx, rarity, particle)
};

// The pieces of an album picture, and the colours and effects of each rarity.
struct CollectionVisualSettings : DataAssetSettings<CollectionVisualSettings> {
    std::vector<PuzzlePieceVisualInfo> pieces;  // in the order of their ids; the first has id 1
    std::vector<PuzzleBoxColor> boxColors;
    std::vector<CollectionRarityVfx> rarityVfx;
    RECORD(CollectionVisualSettings, pieces, boxColors, rarityVfx)

    std::string ValidateSettings() const;

    static std::string GetPieceMaskSpriteName(int id) { return "puzzle_piece_mask_" + std::to_string(id); }
    static std::string GetPieceOutlineSpriteName(int id) { return "puzzle_piece_outline_" + std::to_string(id); }
    static std::string GetPuzzleFrame(CollectionSetRarity rarity);
    // These functions throw if the settings have no entry for the argument.
    const PuzzlePieceVisualInfo& GetPieceVisualInfo(int id) const { return pieces.at(static_cast<size_t>(id) - 1); }
    Colour GetPuzzleBoxColor(CollectionSetRarity rarity) const;
    const std::string& GetRarityVfx(CollectionSetRarity rarity) const;
};
