#pragma once

#include "Engine/Lists/Slider.h"
#include "View/Home/HomeStep.h"
#include "View/LiveEvents/EventIcon.h"

// The icon of the Season Pass on the home screen. New stamps, the points of the Season Pass for won levels, fly to the icon and fill its
// bar. If they reach an important step, the popup of the Season Pass opens.
class BattlePassController : public EventIcon {
public:
    Ref<Slider> progressFill;  // progress to the next step

    static Routine HomeScreenFlow(Ref<BattlePassController> icon, Ref<HomeScreenController> home, LevelOutcome outcome);

private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return false; }
    void OnClick() override;

    void UpdateProgressBar(int points);
    Routine ShowStamps(Ref<HomeScreenController> home, LevelOutcome outcome);
    Routine FillBar(float duration, bool completesSteps);
    bool ShowPopupForced() const;
    void ShowIcon();
};
