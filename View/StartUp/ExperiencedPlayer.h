#pragma once

// Lets a new player start with a given number of won levels, so that developers can try out later parts of the game.
struct ExperiencedPlayer {
    // Sets the progress, furnishes the rooms with the stars of these levels, and finishes the tutorials of all earlier levels.
    static void SetUpProgress(int wonLevels);
    // Finishes the tutorials of the home screen for all features that were unlocked before the current level. Tutorials of what this level
    // unlocks are still shown. Call it after the login, which brings the events.
    static void FinishHomeTutorials();
};
