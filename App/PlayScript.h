#pragma once

#include <string>
#include <vector>

class GameRun;

// Plays the game by a script, for tests, screenshots and quick trials. Each line of the script is one step. App/Script implements the
// steps:
//
//     reach 100                 go to the home screen as a player who has won 100 levels, whatever the current player has won (like --home)
//     win 5                     win 5 more levels without showing them, then go home; events get their points as usual
//     win                       win the level on the screen at once
//     lose                      lose the level on the screen at once
//     give Coins 5000           give the player a reward: any RewardType, such as Lives -5 or LivesUnlimited 60 (minutes)
//     menu Add Stars            run a command of the developers' menu; add the value that it asks for: menu Change Room 3
//     later 8 hours             put the game into the background for this time; also minutes and days. The server's clock moves, too
//     server slow 9             delay all answers of the game server by 9 seconds; also: server refuses, silent (no answers) or well
//                               (normal again). A path limits this to one kind of request: server slow 9 /login
//     server {"event": {"name": "piggyBank", "minutes": 10}}    send any other command to the server (see docs/player.md)
//     tell {"store": {"answer": "Bought"}}    set the next answer of the test store (see App/TestServices.h)
//
//     wait 1.5                  let 1.5 seconds of game time pass
//     until PlayButton 10       wait until this object or popup can be touched; fail after 10 seconds
//     gone AlertPopup 5         wait until this object or popup has disappeared; fail after 5 seconds
//     tap PlayButton            tap an object, after scrolling its list to it; if several have this name, one that isn't covered
//     tap 540 300               tap a position, counted from the upper left corner of a screen 1080 wide
//     list                      print name, position and text of everything that can be touched now
//     drag 540 300 600 300      drag from the first position to the second
//     type 12                   replace the text of the focused input field
//     key Left                  press a key: Left, Right, Up, Down, Delete, Enter or Escape
//     play 60                   play the level to its end; fail after 60 seconds
//     think 3                   make 3 moves that are planned ahead; fewer if no move is left
//     news 120 home             follow and close everything that home opens by itself; fail after 120 seconds. With a name, save a
//                               picture every half second: home_001.png and so on
//     auto 50                   let the auto player play 50 levels at double speed, from any screen (like --auto)
//     size 1080x2400            resize the window
//     shot level.png            save a picture; a relative path starts at the current folder
//     film move 0.05            save a picture every 0.05 seconds from now on: move_001.png and so on; film without a name stops it
//     # a comment
class PlayScript {
public:
    explicit PlayScript(const std::string& path);  // throws if the file can't be read or is empty

    // Runs all steps. Throws with the line number if a step fails, after saving a picture of the screen as failed.png.
    void Play(GameRun& game);

private:
    std::vector<std::string> _lines;
    std::string _path;
};
