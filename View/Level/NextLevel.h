#pragma once

class LevelViewController;

// Asks before a level is given up.
class NextLevel {
public:
    static void AskToEndGame(LevelViewController& level);
};
