#pragma once

#include "View/Competitions/CompetitionInvitation.h"
#include "View/Competitions/CompetitionLeaderboard.h"

class ScoreMultiplierComponent;

// Invites the player to the competition that is running: the Lantern Cup or the Button Jar.
class PlaySolitaireCupEventPopup : public CompetitionInvitation {
public:
    static Ref<PlaySolitaireCupEventPopup> Show(From from);
    static Ref<PlaySolitaireCupEventPopup> ShowStreakPlayPopup();

private:
    void OpenLeaderboard() override;
};

class SolitaireCupLeaderboardPopup : public CompetitionLeaderboard {
public:
    static Ref<SolitaireCupLeaderboardPopup> Show();

private:
    void ShowExplanation() override { PlaySolitaireCupEventPopup::Show(CompetitionInvitation::From::Leaderboard); }
};

// The leaderboard of the Button Jar. Also shows the multiplier for the next win.
class StreakCupLeaderboardPopup : public SolitaireCupLeaderboardPopup {
public:
    Ref<ScoreMultiplierComponent> scoreMultiplierComponent;

    static Ref<StreakCupLeaderboardPopup> Show();

private:
    void UpdateHeader() override;
};
