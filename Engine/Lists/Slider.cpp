#include "Engine/Lists/Slider.h"

#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(Slider, Component, min, max, value, interactable, hidesEmptyFill, fill, handle, changed)

void Slider::SetValue(float newValue) {
    newValue = std::clamp(newValue, min, std::max(min, max));
    if (newValue == value)
        return;
    value = newValue;
    Show();
    changed.Raise();
}

void Slider::Follow(const Touch& touch) {
    auto rect = Object().Rect();
    if (interactable && rect.Size().x > 0)
        SetValue(min + (max - min) * (Object().ToLocal(touch.position).x - rect.min.x) / rect.Size().x);
}

void Slider::Show() {
    float part = std::clamp(Part(), 0.0f, 1.0f);
    if (fill) {
        fill->SetAnchors({0, fill->AnchorMin().y}, {part, fill->AnchorMax().y});
        if (hidesEmptyFill)
            fill->SetActive(part > 0);
    }
    if (handle)
        handle->SetAnchors({part, handle->AnchorMin().y}, {part, handle->AnchorMax().y});
}
