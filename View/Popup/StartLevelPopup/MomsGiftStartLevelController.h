#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Common/ProgressBarWithPeriods.h"

// Shows how far Mom's Gift, a bonus for levels won in a row, has grown, or which level unlocks it.
class MomsGiftStartLevelController : public Component {
public:
    Ref<Label> unlockLevel, progressLabel;
    Ref<SceneObject> progressHolder, lockHolder, btnInfo;
    Ref<ProgressBarWithPeriods> progressSlider;
    Ref<AtlasImage> momImage;

    void UpdateValue(int currentValue, int maxValue);
    void UpdateLoseExpression();

private:
    void OnCreated() override;  // shows the current value; UpdateValue() can change it afterwards
};
