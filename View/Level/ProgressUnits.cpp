#include "View/Level/ProgressUnits.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"

#include <algorithm>

COMPONENT(ProgressUnits, Component, unit)

void ProgressUnits::SetTotal(int total) {
    constexpr float WidestStep = 15;
    for (auto& old : Object().Children())
        old->Destroy();
    for (int i = 0; i < total; ++i) {
        auto mark = SceneObject::FromTemplate(unit, Object());
        float room = Object().Size().x - mark->Size().x, step = std::min(WidestStep, room / static_cast<float>(std::max(1, total - 1)));
        mark->SetLocalPosition({step * (static_cast<float>(i) - static_cast<float>(total - 1) / 2), 0});
        mark->FindDescendant("Full")->SetLocalScale({0, 1, 1});
    }
}

void ProgressUnits::Show(int count, float duration, float interval) {
    auto marks = Object().Children();
    for (int i = 0; i < static_cast<int>(marks.size()); ++i) {
        auto mark = marks[static_cast<size_t>(i)]->FindDescendant("Full");
        Vector3 scale{i < count ? 1.0f : 0.0f, 1, 1};
        Tween::KillAll(*mark);
        if (duration > 0)
            Tween::Scale(mark, scale, duration).Delay(interval * static_cast<float>(i));
        else
            mark->SetLocalScale(scale);
    }
}
