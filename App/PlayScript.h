#pragma once

#include "Utility/Vector.h"

#include <string>
#include <vector>

class GameRun;

// Plays the game as a person would, for checks and pictures. A line a step:
//
//     wait 1.5                  seconds of the game
//     until PlayButton 10       until an object of this name is there and can be touched; fails after the seconds
//     gone AlertPopup 5         until it is not
//     tap PlayButton            in its middle; a list that hides it is scrolled there first
//     tap 540 300               from the upper left corner of a screen 1080 wide
//     drag 540 300 600 300      from there to there
//     type 12                   into the line that is being typed
//     key Left                  or Right, Up, Down, Delete, Enter, Escape
//     play 60                   a level to its end, within the seconds
//     news 120 home             all that home shows by itself, read and closed, until it rests; a picture every half second:
//                               home_001.png and so on, or none without the name
//     auto 50                   so many levels, from wherever the game is and at double speed, as --auto does
//     size 1080x2400            as if the window had changed
//     tell {"store": {"answer": "Bought"}}    what comes next in the test store (see App/TestServices.h)
//     shot level.png            a picture, in the folder of the script's output
//     # a remark
class PlayScript {
public:
    explicit PlayScript(const std::string& path);  // throws when there is none

    // Throws with the line's number when a step fails.
    void Play(GameRun& game);

private:
    std::vector<std::string> _lines;
    std::string _path;
};
