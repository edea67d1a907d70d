#pragma once

#include "View/Competitions/CompetitionIcon.h"

// The icon of the Lantern Cup, a competition, on the home screen. The points for a won level fly to it, drawn as cups.
class SolitaireCupController : public CompetitionIcon {
private:
    void OnStarted() override;
    // Shows the gift for joining the cup. The server sends it, perhaps only after the home screen has shown everything else.
    void ShowLifeReward();
    Competition& Event() const override;
    bool ShowsCurrentEvent() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
    Routine ShowPoints(LevelOutcome outcome) override;
};

// The icon of the Button Jar, a competition, on the home screen. After a won level, a sewing button with the number of points flies to it.
// Then the icon shows the multiplier for the next win.
class StreakCupBtnController : public CompetitionIcon {
public:
    Ref<SceneObject> multiplierComponent, mulStartPos, mulEndPos;  // multiplierComponent slides out from behind the icon
    Ref<Label> lblMultiplier;
    Colour newMultiplierColor = Colour::Of("#D5412F");

private:
    Competition& Event() const override;
    bool ShowsCurrentEvent() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
    Routine ShowPoints(LevelOutcome outcome) override;
    Routine AnimateMultiplierComponent();
};
