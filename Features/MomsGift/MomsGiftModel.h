#pragma once

#include "Features/MomsGift/MomsGiftData.h"
#include "GameMechanics/Data/MomsGift.h"
#include "Model/BaseModel.h"

// Mom's Gift. With each win in a row, the next level starts with one more gift. After a lost level, there are no gifts.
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
