#pragma once

#include "View/Competitions/CompetitionIcon.h"

// The icon of Team Yarn on the home screen. For each point of a won level, a ball of yarn flies to the icon. The icon doesn't show the
// player's place, but tells the player when a chest can be opened.
class KittyEventBtnController : public CompetitionIcon {
private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    int32_t ShownPosition() const override { return -1; }
    Competition& Event() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
};
