#include "View/Level/ProgressUnits.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"

#include <algorithm>

COMPONENT(ProgressUnits, Component, unit)

// Creates a row of empty marks, centred on this object.
void ProgressUnits::SetTotal(int total) {
    for (auto& oldMark : Object().Children())
        oldMark->Destroy();

    constexpr float MaxStep = 15;
    for (int i = 0; i < total; ++i) {
        auto mark = SceneObject::FromTemplate(unit, Object());
        float availableWidth = Object().Size().x - mark->Size().x;
        float step = std::min(MaxStep, availableWidth / static_cast<float>(std::max(1, total - 1)));
        float stepsFromCentre = static_cast<float>(i) - static_cast<float>(total - 1) / 2;
        mark->SetLocalPosition({step * stepsFromCentre, 0});
        mark->FindDescendant("Full")->SetLocalScale({0, 1, 1});
    }
}

// Shows a count by filling this many marks of the row.
void ProgressUnits::Show(int count, float duration, float interval) {
    auto marks = Object().Children();
    for (int i = 0; i < static_cast<int>(marks.size()); ++i) {
        auto filling = marks[static_cast<size_t>(i)]->FindDescendant("Full");
        bool isFilled = i < count;
        Vector3 scale{isFilled ? 1.0f : 0.0f, 1, 1};

        Tween::KillAll(*filling);
        if (duration > 0)
            Tween::Scale(filling, scale, duration).Delay(interval * static_cast<float>(i));
        else
            filling->SetLocalScale(scale);
    }
}
