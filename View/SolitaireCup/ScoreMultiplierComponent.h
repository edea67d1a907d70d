#pragma once

#include "View/Level/Popup/QuitLevelPopupMessageHolder.h"

// A step of a winning streak, with the multiplier for the points of a win.
class SingleScoreMultiplierComponent : public Component {
public:
    Ref<AtlasImage> imgCurrent, redBg;
    Ref<Label> lblScoreMultiplier;

    void SetData(int32_t myScoreMultiplier, int32_t currentScoreMultiplier);
    void FadeOutSelected();
    void FadeInNegative();  // marks the step where a lost streak begins again
};

// Shows all steps of a winning streak. In the popup for giving up a level, it warns the player that the streak would begin again.
class ScoreMultiplierComponent : public QuitLevelPopupMessageHolder {
public:
    std::vector<Ref<SingleScoreMultiplierComponent>> multipliersComponents;  // hides the ones it doesn't need

    void SetData(const std::vector<int32_t>& multipliers, int32_t currentMultiplier);

    bool ShouldShow(LevelViewController& level, QuitReason reason) const override;
    void Show(LevelViewController& level) override;

private:
    void ShowLoss();
    void OnClick() { ShowLoss(); }
};
