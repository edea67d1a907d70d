/*
 * Derives the progress of an album from its pieces and resets them for a new start. The state is
 * an optional part of the user data, so there may be no album.
 */
#include "Features/Collection/PuzzleCollectionState.h"

#include "Model/UserData.h"
#include "Model/UserDataOrder.h"

#include <algorithm>

int CollectionSet::CountFound() const {
    return static_cast<int>(std::count_if(Pieces.begin(), Pieces.end(), [](auto& piece) { return piece.Found; }));
}

bool PuzzleCollectionState::IsComplete() const {
    // Also true for an album without pictures, for which HasPieces returns false.
    return std::all_of(Sets.begin(), Sets.end(), [](auto& set) { return set.IsComplete(); });
}

bool PuzzleCollectionState::HasPieces() const {
    return !Sets.empty() && std::none_of(Sets.begin(), Sets.end(), [](auto& set) { return set.Pieces.empty(); });
}

CollectionSet* PuzzleCollectionState::GetSetById(int setId) {
    // The pointer leads into `Sets`, so it is valid only until that vector changes.
    auto found = std::find_if(Sets.begin(), Sets.end(), [=](auto& set) { return set.Id == setId; });
    return found == Sets.end() ? nullptr : &*found;
}

// The player begins with an empty album.
void PuzzleCollectionState::Start(int64_t now) {
    IsStarted = true;
    ShowMainRewardsFlow = false;
    StartTimestamp = now;
    // Pictures keep their ids, rarities and rewards, and the shards stay too.
    for (auto& set : Sets) {
        set.IsClaimed = false;
        for (auto& piece : set.Pieces)
            piece = {.SetId = piece.SetId, .Id = piece.Id};  // not found, no duplicates
    }
}

void PuzzleCollectionState::UpdateSettings(const PuzzleCollectionSettings& settings) {
    // A running "zoo" album ignores the settings of another theme.
    if (Settings.themeKey.empty() || Settings.themeKey == settings.themeKey)
        Settings = settings;
}

PART_OF_USER_DATA(std::optional<PuzzleCollectionState>, currentPuzzleCollectionState)
