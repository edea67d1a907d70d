#pragma once

// Turns a new player into one who has won so many levels, so that developers can try out what comes then.
struct ExperiencedPlayer {
    // Sets the progress, furnishes the rooms as far as the stars go, and finishes the tutorials of all earlier levels.
    static void Become(int wonLevels);
    // Finishes the tutorials of the home screen for everything that was unlocked one level ago. Call it after the
    // login, which brings the events.
    static void KnowHome();
};
