#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Common/ProgressBarWithPeriods.h"

// How many wins in a row Mom's Gift has grown by, or when it comes.
class MomsGiftStartLevelController : public Component {
public:
    Ref<Label> unlockLevel, progressLabel;
    Ref<SceneObject> progressHolder, lockHolder, btnInfo;
    Ref<ProgressBarWithPeriods> progressSlider;
    Ref<AtlasImage> momImage;

    void UpdateValue(int currentValue, int maxValue);
    void UpdateLoseExpression();

private:
    void OnCreated() override;  // whoever shows another number does so afterwards
};
