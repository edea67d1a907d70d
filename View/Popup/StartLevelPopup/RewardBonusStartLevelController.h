#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

// Shows what the player gets in addition for winning the next level: a multiplier for all rewards, and coins.
class RewardBonusStartLevelController : public Component {
public:
    Ref<SceneObject> coinHolder, timerHolder, infoButton, rewardsHolder;
    Ref<Label> lblCoin, lblMultiplier, timeLabel;
    Ref<AtlasImage> imgBanner;

private:
    void OnStarted() override;
    void UpdateView();
    void OnInfoButtonClicked();

    int64_t _coins = 0;
};
