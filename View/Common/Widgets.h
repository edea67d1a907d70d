#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Tweens/Tween.h"

// A dot that tells whether its page is the one in view.
class SimplePageController : public Component {
public:
    Ref<AtlasImage> selected, deselected;
    void Select() { Show(true); }
    void Deselect() { Show(false); }

private:
    void Show(bool isSelected);
};

// On buttons that offer something for a video: who owns a skip-it needn't watch.
class VideoAdImageController : public Component {
public:
    Ref<AtlasImage> myImage;
    void UpdateImage();  // whenever the button is shown

private:
    void OnEnabled() override { UpdateImage(); }
};

// A progress bar in equal parts. The mark at the end of a part appears once the bar has passed it.
class ProgressBarWithPeriods : public Component {
public:
    Ref<Slider> slider;
    std::vector<Ref<AtlasImage>> separators;

    void SetValue(float value);
    Tween DoValue(float value, float duration);
    void UpdateSeparators();
};

class LabelUtil {
public:
    static std::string ToPercentage(float progress);  // 0.999: "99%"
};
