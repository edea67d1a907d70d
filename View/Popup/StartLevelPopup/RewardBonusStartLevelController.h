#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

// What the next level pays more than others: a factor for everything, and coins.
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
