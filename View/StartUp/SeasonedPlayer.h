#pragma once

// Makes a new player somebody who has won so many levels, for whoever tries out what comes then.
struct SeasonedPlayer {
    // The rooms are furnished as far as the stars go, and earlier levels have explained what was new in them.
    static void Become(int wonLevels);
    // The same for home, once the login has brought its events: what was there a level ago is no news.
    static void KnowHome();
};
