#pragma once

#include "GameMechanics/Data/PowerUpLevelInfo.h"
#include "Utility/Vector.h"

#include <optional>
#include <string>
#include <vector>

enum class LevelDifficulty : int32_t;

// The options of the command line. RunOptions::Help() describes them for users.
struct RunOptions {
    std::string show;         // show only this template instead of the game
    std::string shot;         // save a picture to this file without opening a window, then exit
    std::string script;       // run this script without opening a window
    std::string data;         // the player's folder; empty: the default one
    std::string restore;      // file of an earlier saved game in the player's folder, to go back to
    std::string server;       // address of the game server; empty: start a local one
    std::string language;     // language of the game; empty: the device's
    int width = 1080, height = 1920;
    float after = 1;          // seconds to play before the picture is saved
    std::vector<Vector2> taps;
    int home = 0;             // above 0: begin on the home screen, with this number of won levels
    int level = 0;            // above 0: begin with this level
    std::string levelFile;    // a level file that replaces the file of `level`
    std::optional<LevelDifficulty> difficulty;  // difficulty of `level`; empty: its usual one
    int gifts = 0;                              // number of levels won in a row before `level`, which decides what Mom's Gift adds to it
    std::vector<PowerUpLevelInfo> powerUps;     // power-ups that the player brings into `level`
    bool plays = false;                         // let the auto player play
    int edit = 0;                               // above 0: open this level in the level editor
    bool help = false, version = false;

    bool IsHidden() const { return !shot.empty() || !script.empty(); }

    // Throws std::runtime_error with a message for the user if an option is wrong.
    static RunOptions Parse(int count, char** arguments);
    static const char* Help();
};
