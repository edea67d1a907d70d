#pragma once

#include "Features/MomsGift/MomsGiftData.h"
#include "GameMechanics/Data/MomsGift.h"
#include "Model/BaseModel.h"

// Every win in a row brings the next level one more gift; a loss takes them all.
class MomsGiftModel : public BaseModel<MomsGiftModel> {
public:
    bool Unlocked() const;
    int CurrentValue() const { return Data<MomsGiftData>().currentValue; }
    int MaxRewards() const;
    MomsGiftLevelStarter GetStartingData() const;

    void OnForcedLoseLife();
    void OnForcedQuit() override { OnForcedLoseLife(); }
    void OnLevelFinished(const LevelFinishedArgs& args) override;
};
