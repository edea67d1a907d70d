#pragma once

#include "View/Competitions/CompetitionInvitation.h"
#include "View/Competitions/CompetitionLeaderboard.h"

class ScoreMultiplierComponent;

// Invites to the cup that is on, of either kind.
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
    void Explain() override { PlaySolitaireCupEventPopup::Show(CompetitionInvitation::From::Leaderboard); }
};

// Also shows what the next win counts.
class StreakCupLeaderboardPopup : public SolitaireCupLeaderboardPopup {
public:
    Ref<ScoreMultiplierComponent> scoreMultiplierComponent;

    static Ref<StreakCupLeaderboardPopup> Show();

private:
    void UpdateHeader() override;
};
