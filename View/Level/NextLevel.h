#pragma once

class LevelViewController;

// What follows a level as long as there is no home to return to.
class NextLevel {
public:
    static void OnLoadFailed(LevelViewController& level);
    static void AskToEndGame(LevelViewController& level);
    static void Finish(bool isWon);
};
