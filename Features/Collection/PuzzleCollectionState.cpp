#include "Features/Collection/PuzzleCollectionState.h"

#include "Model/UserData.h"

PART_OF_USER_DATA(std::optional<PuzzleCollectionState>, currentPuzzleCollectionState, 28)
