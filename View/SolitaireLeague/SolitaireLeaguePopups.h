#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Competitions/CompetitionLeaderboard.h"

// Invites the player to the Garden League, when all levels are won and all rooms are furnished.
class JoinSolitaireLeaguePopup : public Popup {
public:
    Ref<ButtonAl> enterBtn;

    static void Show();

private:
    void OnClick() { StartRoutine(Join()); }
    Routine Join();
};

// Tells the player to furnish the remaining rooms before joining the Garden League.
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
