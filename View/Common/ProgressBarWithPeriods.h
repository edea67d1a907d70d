#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Tweens/Tween.h"

// A progress bar in equal parts. The mark at the end of a part appears once the bar has passed it.
class ProgressBarWithPeriods : public Component {
public:
    Ref<Slider> slider;
    std::vector<Ref<AtlasImage>> separators;

    void SetValue(float value);
    Tween DoValue(float value, float duration);
    void UpdateSeparators();
};
