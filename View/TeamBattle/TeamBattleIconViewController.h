#pragma once

#include "View/Competitions/CompetitionIcon.h"

// The icon of the Pillow Fight, a competition between teams, on the home screen. Shows the rank of the player's team.
class TeamBattleIconViewController : public CompetitionIcon {
private:
    int32_t ShownPosition() const override;
    Competition& Event() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
};
