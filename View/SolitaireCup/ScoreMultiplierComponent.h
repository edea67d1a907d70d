#pragma once

#include "View/Level/Popup/QuitLevelPopupMessageHolder.h"

// What a win counts after so many in a row.
class SingleScoreMultiplierComponent : public Component {
public:
    Ref<AtlasImage> imgCurrent, redBg;
    Ref<Label> lblScoreMultiplier;

    void SetData(int32_t myScoreMultiplier, int32_t currentScoreMultiplier);
    void FadeOutSelected();
    void FadeInNegative();  // here a lost streak begins again
};

// All steps of a streak. It also warns whoever is about to give up a level that they begin anew.
class ScoreMultiplierComponent : public QuitLevelPopupMessageHolder {
public:
    std::vector<Ref<SingleScoreMultiplierComponent>> multipliersComponents;  // those that the ladder hasn't stay away

    void SetData(const std::vector<int32_t>& multipliers, int32_t currentMultiplier);

    bool ShouldShow(LevelViewController& level, QuitReason reason) const override;
    void Show(LevelViewController& level) override;

private:
    void ShowLoss();
    void OnClick() { ShowLoss(); }
};
