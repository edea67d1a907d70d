#pragma once

#include "View/Competitions/CompetitionIcon.h"

// The Pillow Fight beside the room, with the own team's place.
class TeamBattleIconViewController : public CompetitionIcon {
private:
    int32_t ShownPosition() const override;
    Competition& Event() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
};
