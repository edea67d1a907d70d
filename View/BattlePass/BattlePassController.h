#pragma once

#include "Engine/Lists/Slider.h"
#include "View/Home/HomeStep.h"
#include "View/LiveEvents/EventIcon.h"

// The Season Pass beside the room. Stamps fly to it and fill its bar; when they reach a step that matters, it opens.
class BattlePassController : public EventIcon {
public:
    Ref<Slider> progressFill;  // to the next step

    static Routine HomeScreenFlow(Ref<BattlePassController> icon, Ref<HomeScreenController> home, HomeNews news);

private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return false; }
    void OnClick() override;

    void UpdateProgressBar(int points);
    Routine ShowStamps(Ref<HomeScreenController> home, HomeNews news);
    Routine FillBar(float duration, bool passesSteps);
    bool ShowPopupForced() const;
    void Unlock();
};
