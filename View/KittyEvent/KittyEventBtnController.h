#pragma once

#include "View/Competitions/CompetitionIcon.h"

// Team Yarn beside the room: a ball for each point that a won level brought. Instead of a place it tells of chests to be opened.
class KittyEventBtnController : public CompetitionIcon {
private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    int32_t ShownPosition() const override { return -1; }
    Competition& Event() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
};
