#include "Features/Collection/PuzzleCollectionGenerator.h"

#include "Utility/Contains.h"
#include "Utility/Random/Random.h"

#include <optional>

namespace {
CollectionSetRarity NextRarity(CollectionSetRarity startRarity) {
    switch (startRarity) {
    case CollectionSetRarity::Common: return CollectionSetRarity::Rare;
    case CollectionSetRarity::Rare: return CollectionSetRarity::Epic;
    default: return CollectionSetRarity::Legendary;
    }
}

// Draws the pieces of one pack.
class PackGenerator {
public:
    explicit PackGenerator(PuzzleCollectionState& album) : _album(album) {}

    // Draws a piece from the pictures of a random rarity, but none that this pack already has. If these pictures have no such piece left,
    // tries the rarer pictures, and then all. Only if there is none at all, the pack has a piece twice.
    CollectionPiece& DrawPiece(bool mustBeNew) {
        auto rarity = RollRarity();
        auto sets = GetSets(rarity);
        auto* piece = GetPiece(sets, mustBeNew);
        while (!piece && rarity != CollectionSetRarity::Legendary) {
            rarity = NextRarity(rarity);
            sets = GetSets(rarity);
            piece = GetPiece(sets, mustBeNew);
        }

        bool hasTriedAllSets = sets.size() == _album.Sets.size();  // true if all pictures have this rarity
        if (!piece && !hasTriedAllSets) {
            sets = GetSets(std::nullopt);
            piece = GetPiece(sets, mustBeNew);
        }
        if (!piece)
            piece = &_random.Pick(sets.front()->Pieces);  // of any picture, because `sets` is shuffled

        _piecesInPack.push_back(piece);
        return *piece;
    }

private:
    using Sets = std::vector<CollectionSet*>;

    // Draws a rarity at random. Those with a larger weight in the settings are more frequent.
    CollectionSetRarity RollRarity() {
        auto& packWeights = _album.Settings.rarityWeights;
        double totalWeight = 0;
        for (auto& entry : packWeights)
            totalWeight += entry.weight;

        double randomWeight = _random.NextDouble() * totalWeight;
        double weightSoFar = 0;
        for (auto& entry : packWeights) {
            weightSoFar += entry.weight;
            if (randomWeight <= weightSoFar)
                return entry.rarity;
        }
        return CollectionSetRarity::Common;
    }

    // Returns the pictures of this rarity in random order, or all pictures if `rarity` is empty.
    Sets GetSets(std::optional<CollectionSetRarity> rarity) {
        Sets sets;
        for (auto& set : _album.Sets)
            if (!rarity || set.Rarity == *rarity)
                sets.push_back(&set);
        _random.KilnShuffle(sets);
        return sets;
    }

    // Rolls for one picture after the other whether the player gets a new piece of it, or else a piece of any picture that the player
    // already has. The more pieces of the picture the player has, the less probable is a new one. Returns null if there is no such piece.
    CollectionPiece* GetPiece(const Sets& availableSets, bool mustBeNew) {
        for (auto* set : availableSets) {
            float foundPart = static_cast<float>(set->CountFound()) / static_cast<float>(set->Pieces.size());
            float newPieceChance = 1 + (_album.Settings.newPieceLerpValue - 1) * foundPart;  // 1 for an empty picture
            bool isNew = mustBeNew || _random.NextDouble() < newPieceChance;
            auto pieces = isNew ? FilterPieces({set}, /*isFound=*/false) : FilterPieces(availableSets, /*isFound=*/true);
            if (!pieces.empty())
                return _random.Pick(pieces);
        }
        return nullptr;
    }

    // Returns only pieces that aren't in this pack yet.
    std::vector<CollectionPiece*> FilterPieces(const Sets& sets, bool isFound) {
        std::vector<CollectionPiece*> pieces;
        for (auto* set : sets)
            for (auto& piece : set->Pieces) {
                bool isInPack = Contains(_piecesInPack, &piece);
                if (piece.Found == isFound && !isInPack)
                    pieces.push_back(&piece);
            }
        return pieces;
    }

    PuzzleCollectionState& _album;
    FreeRandom _random;
    std::vector<CollectionPiece*> _piecesInPack;
};
}  // namespace

// Creates an album without any found pieces. Each picture ("set" in code) consists of the same number of pieces.
PuzzleCollectionState PuzzleCollectionGenerator::GenerateDefaultCollection(int32_t id, const PuzzleCollectionSettings& settings) {
    PuzzleCollectionState album{.Id = id, .Settings = settings};
    int32_t piecesPerSet = settings.setRows * settings.setCols;
    for (auto& setSettings : settings.setSettings) {
        auto& set =
            album.Sets.emplace_back(CollectionSet{.Id = setSettings.id, .Rarity = setSettings.rarity, .Reward = setSettings.reward});
        for (int32_t pieceId = 1; pieceId <= piecesPerSet; ++pieceId)
            set.Pieces.push_back({.SetId = set.Id, .Id = pieceId});
    }
    return album;
}

// Draws the pieces of a pack, first those that must be new for the player.
std::vector<CollectionPiece> PuzzleCollectionGenerator::OpenPack(PuzzleCollectionState& collectionState, int32_t piecesInPack,
                                                                 int32_t forcedNewAmount) {
    std::vector<CollectionPiece> pieces;
    PackGenerator pack(collectionState);
    for (int32_t i = 0; i < piecesInPack; ++i) {
        bool mustBeNew = forcedNewAmount > 0;
        auto& piece = pack.DrawPiece(mustBeNew);
        if (piece.Found) {
            ++piece.Duplicates;
        } else {
            piece.Found = true;
            piece.IsNew = true;
            --forcedNewAmount;
        }
        pieces.push_back(piece);
    }
    return pieces;
}
