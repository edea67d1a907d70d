#pragma once

#include "View/Competitions/CompetitionIcon.h"

// The icon of the Lantern Cup on the home screen. What the player gets for a won level flies to it as cups.
class SolitaireCupController : public CompetitionIcon {
private:
    void OnStarted() override;
    // Shows the gift for joining. It comes with the server's answer, perhaps only when the home screen has shown everything else.
    void ShowLifeReward();
    Competition& Event() const override;
    bool IsItsTurn() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
    Routine ShowPoints(LevelOutcome outcome) override;
};

// The icon of the Button Jar on the home screen. After a won level a button flies to it, with the number of
// points. Then it shows the multiplier for the next win.
class StreakCupBtnController : public CompetitionIcon {
public:
    Ref<SceneObject> multiplierComponent, mulStartPos, mulEndPos;  // multiplierComponent slides out from behind the icon
    Ref<Label> lblMultiplier;
    Colour newMultiplierColor = Colour::Of("#D5412F");

private:
    Competition& Event() const override;
    bool IsItsTurn() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
    Routine ShowPoints(LevelOutcome outcome) override;
    Routine AnimateMultiplierComponent();
};
