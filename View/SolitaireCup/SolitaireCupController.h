#pragma once

#include "View/Competitions/CompetitionIcon.h"

// The Lantern Cup beside the room: a cup for each won level.
class SolitaireCupController : public CompetitionIcon {
private:
    void OnStarted() override;
    // For joining. The server's answer brings it, perhaps only when home has shown all else.
    void ShowLifeReward();
    Competition& Event() const override;
    bool IsItsTurn() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
    Routine ShowPoints(HomeNews news) override;
};

// The Button Jar beside the room: a button for each won level, and how many it stands for. Then the jar shows what the next win
// counts.
class StreakCupBtnController : public CompetitionIcon {
public:
    Ref<SceneObject> multiplierComponent, mulStartPos, mulEndPos;  // it slides out from behind the icon
    Ref<Label> lblMultiplier;
    Colour newMultiplierColor = Colour::Of("#D5412F");

private:
    Competition& Event() const override;
    bool IsItsTurn() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
    Routine ShowPoints(HomeNews news) override;
    Routine AnimateMultiplierComponent();
};
