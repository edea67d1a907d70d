#pragma once

#include "GameMechanics/SolitaireEngine.h"

class LevelViewController;

// What lies around a level as long as there is no home to return to: which level comes, and what follows its end.
class NextLevel {
public:
    static LevelConfig CreateConfig();  // of the level that the player has reached
    static void SetReached(int level);

    static void OnLoadFailed(LevelViewController& level);
    static void AskToEndGame(LevelViewController& level);
    static void OnLevelFinished(const LevelEndResultState& result);
    static void Finish(LevelViewController& level, const LevelEndResultState& result);
};
