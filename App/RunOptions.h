#pragma once

#include "GameMechanics/Data/RigLevelTestData.h"
#include "Utility/Vector.h"

#include <optional>
#include <string>
#include <vector>

// What the command line asks for.
struct RunOptions {
    std::string show;         // one template alone instead of the game
    std::string shot;         // take a picture without a window and leave
    std::string script;       // play by a script, without a window
    std::string data;         // where the player's files lie
    std::string restore;      // a saved game there to go back to
    std::string server;       // address of the game server; empty: one of our own
    std::string language;     // to speak; empty: the device's
    int width = 1080, height = 1920;
    float after = 1;          // seconds before the picture
    std::vector<Vector2> taps;
    int home = 0;             // above 0: begin there, after so many won levels
    int level = 0;            // above 0: begin with this one
    std::string levelFile;    // played in place of that level
    std::optional<LevelDifficulty> difficulty;  // of it; none: the journey's
    int gifts = 0;                              // what wins in a row would bring into it
    std::vector<PowerUpLevelInfo> powerUps;     // brought along
    bool plays = false;                         // by itself, on and on
    int edit = 0;                               // above 0: lay out this level instead of playing
    bool help = false;

    bool IsHidden() const { return !shot.empty() || !script.empty(); }

    // Throws with a message for people when something is off.
    static RunOptions Parse(int count, char** arguments);
    static const char* Help();
};
