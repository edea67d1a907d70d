#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Competitions/CompetitionLeaderboard.h"

// Invites to the league, once every level is won and every room furnished.
class JoinSolitaireLeaguePopup : public Popup {
public:
    Ref<ButtonAl> enterBtn;

    static void Show();

private:
    void OnClick() { StartRoutine(Join()); }
    Routine Join();
};

// There is something left to furnish, and that comes first.
class SolitaireLeagueFinishTasksPopup : public Popup {
public:
    static void Show();

private:
    void OnContinueClicked();
};

class SolitaireLeagueLeaderboardPopup : public CompetitionLeaderboard {
public:
    static void Show();
};
