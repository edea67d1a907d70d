#pragma once

#include "View/Level/Popup/QuitLevelPopupMessageHolder.h"

// Shows the multiplier that the player's points get after a certain number of levels won in a row.
class SingleScoreMultiplierComponent : public Component {
public:
    Ref<AtlasImage> imgCurrent, redBg;
    Ref<Label> lblScoreMultiplier;

    void SetData(int32_t myScoreMultiplier, int32_t currentScoreMultiplier);
    void FadeOutSelected();
    void FadeInNegative();  // marks the multiplier with which the player begins again after losing a level
};

// Shows how the multiplier for points grows with each level won in a row. In the popup for giving up a level, warns the player that the
// multiplier would begin again.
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
