#pragma once

#include <string>
#include <vector>

class GameRun;

// Plays the game as a person would, for checks and pictures, and reaches any state of it in a line. A line a step; those of a
// subject are in App/Script:
//
//     reach 100                 home as somebody sees it who has won so many levels, whoever played before; as --home does
//     win 5                     so many more levels, out of sight and then home: events get what such games bring
//     win                       the level on the screen, at once; or: lose
//     give Coins 5000           or Lives -5, LivesUnlimited 60 (minutes), any RewardType
//     menu Add Stars            a command of the developers' menu; what it asks for stands behind it: menu Change Room 3
//     later 8 hours             or minutes, days: the game was put away so long, and its server has gone on
//     server slow 9             its answers take so many seconds; or: refuses, silent, well. A path names those of one question:
//                               server slow 9 /login
//     server {"event": {"name": "piggyBank", "minutes": 10}}    whatever else it can be told (see docs/player.md)
//     tell {"store": {"answer": "Bought"}}    what comes next in the test store (see App/TestServices.h)
//
//     wait 1.5                  seconds of the game
//     until PlayButton 10       until an object or a popup of this name is there and can be touched; fails after the seconds
//     gone AlertPopup 5         until it is not
//     tap PlayButton            in its middle; a list that hides it is scrolled there first. Of several, one that nothing covers
//     tap 540 300               from the upper left corner of a screen 1080 wide
//     list                      what can be touched now: name, place and text
//     drag 540 300 600 300      from there to there
//     type 12                   into the line that is being typed
//     key Left                  or Right, Up, Down, Delete, Enter, Escape
//     play 60                   a level to its end, within the seconds
//     think 3                   so many moves as somebody makes them who plans ahead; fewer when nothing is left to do
//     news 120 home             all that home shows by itself, read and closed, until it rests; a picture every half second:
//                               home_001.png and so on, or none without the name
//     auto 50                   so many levels, from wherever the game is and at double speed, as --auto does
//     size 1080x2400            as if the window had changed
//     shot level.png            a picture; beside ./play, unless the name says where
//     film move 0.05            from now on a picture each time, whatever happens: move_001.png and so on; without a name no more
//     # a remark
class PlayScript {
public:
    explicit PlayScript(const std::string& path);  // throws when there is nothing to play

    // Throws with the line's number when a step fails.
    void Play(GameRun& game);

private:
    std::vector<std::string> _lines;
    std::string _path;
};
