#include "Features/Collection/PuzzleCollectionGenerator.h"

#include "Utility/Random/Random.h"

#include <algorithm>

namespace {
CollectionSetRarity NextRarity(CollectionSetRarity startRarity) {
    switch (startRarity) {
    case CollectionSetRarity::Common: return CollectionSetRarity::Rare;
    case CollectionSetRarity::Rare: return CollectionSetRarity::Epic;
    default: return CollectionSetRarity::Legendary;
    }
}

// Draws the pieces of one pack.
class PackFilling {
public:
    explicit PackFilling(PuzzleCollectionState& album) : _album(album) {}

    // Draws a piece from the pictures of a random rarity, but none that this pack already has. If these pictures have no such piece left,
    // tries the rarer pictures, and then all. Only if there is none at all, the pack has a piece twice.
    CollectionPiece& Draw(bool mustBeNew) {
        auto rarity = RollRarity();
        auto sets = GetSets([=](auto& set) { return set.Rarity == rarity; });
        while (true) {
            auto* piece = GetPiece(sets, mustBeNew);
            if (!piece && rarity == CollectionSetRarity::Legendary && sets.size() == _album.Sets.size())
                piece = &_random.Pick(sets.front()->Pieces);
            if (piece) {
                _drawn.push_back(piece);
                return *piece;
            }
            if (rarity == CollectionSetRarity::Legendary) {
                sets = GetSets([](auto&) { return true; });
            } else {
                rarity = NextRarity(rarity);
                sets = GetSets([=](auto& set) { return set.Rarity == rarity; });
            }
        }
    }

private:
    using Sets = std::vector<CollectionSet*>;

    CollectionSetRarity RollRarity() {
        auto& packWeights = _album.Settings.rarityWeights;
        double total = 0, sum = 0;
        for (auto& weight : packWeights)
            total += weight.weight;
        double draw = _random.NextDouble() * total;
        for (auto& weight : packWeights)
            if (sum += weight.weight; draw <= sum)
                return weight.rarity;
        return CollectionSetRarity::Common;
    }

    template <class Condition>
    Sets GetSets(Condition isCandidate) {
        Sets sets;
        for (auto& set : _album.Sets)
            if (isCandidate(set))
                sets.push_back(&set);
        _random.KilnShuffle(sets);
        return sets;
    }

    // Rolls separately for each picture whether the piece will be a new one.
    CollectionPiece* GetPiece(const Sets& availableSets, bool mustBeNew) {
        for (auto* set : availableSets) {
            float found = static_cast<float>(set->CountFound()) / static_cast<float>(set->Pieces.size());
            float newChance = 1 + (_album.Settings.newPieceLerpValue - 1) * found;
            bool isNew = mustBeNew || _random.NextDouble() < newChance;
            auto pieces = isNew ? FilterPieces({set}, false) : FilterPieces(availableSets, true);
            if (!pieces.empty())
                return _random.Pick(pieces);
        }
        return nullptr;
    }

    // Returns only pieces that aren't in this pack yet.
    std::vector<CollectionPiece*> FilterPieces(const Sets& sets, bool found) {
        std::vector<CollectionPiece*> pieces;
        for (auto* set : sets)
            for (auto& piece : set->Pieces)
                if (piece.Found == found && std::find(_drawn.begin(), _drawn.end(), &piece) == _drawn.end())
                    pieces.push_back(&piece);
        return pieces;
    }

    PuzzleCollectionState& _album;
    FreeRandom _random;
    std::vector<CollectionPiece*> _drawn;
};
}  // namespace

PuzzleCollectionState PuzzleCollectionGenerator::GenerateDefaultCollection(int32_t id, const PuzzleCollectionSettings& settings) {
    PuzzleCollectionState album{.Id = id, .Settings = settings};
    for (auto& set : settings.setSettings) {
        album.Sets.push_back({.Id = set.id, .Rarity = set.rarity, .Reward = set.reward});
        for (int32_t piece = 1; piece <= settings.setRows * settings.setCols; ++piece)
            album.Sets.back().Pieces.push_back({.SetId = set.id, .Id = piece});
    }
    return album;
}

std::vector<CollectionPiece> PuzzleCollectionGenerator::OpenPack(PuzzleCollectionState& collectionState, int32_t piecesInPack,
                                                                 int32_t forcedNewAmount) {
    std::vector<CollectionPiece> pieces;
    PackFilling pack(collectionState);
    for (int32_t i = 0; i < piecesInPack; ++i) {
        auto& piece = pack.Draw(forcedNewAmount > 0);
        if (piece.Found) {
            ++piece.Duplicates;
        } else {
            piece.Found = piece.IsNew = true;
            --forcedNewAmount;
        }
        pieces.push_back(piece);
    }
    return pieces;
}
