#include "View/Common/ProgressBarWithPeriods.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(ProgressBarWithPeriods, Component, slider, separators)

void ProgressBarWithPeriods::SetValue(float value) {
    slider->SetValue(value);
    UpdateSeparators();
}

Tween ProgressBarWithPeriods::DoValue(float value, float duration) {
    return Tween::Value(
        Ref<ProgressBarWithPeriods>(*this), [](ProgressBarWithPeriods& bar) { return bar.slider->Value(); },
        [](ProgressBarWithPeriods& bar, float now) { bar.SetValue(now); }, value, duration);
}

// The separators divide the bar into equal parts. Only those in its filled part are visible.
void ProgressBarWithPeriods::UpdateSeparators() {
    auto partCount = static_cast<float>(separators.size() + 1);
    for (size_t i = 0; i < separators.size(); ++i) {
        float endOfPart = static_cast<float>(i + 1) / partCount;
        separators[i]->Object().SetActive(endOfPart < slider->Value());
    }
}
