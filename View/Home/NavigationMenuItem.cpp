#include "View/Home/NavigationMenuItem.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(NavigationMenuItem, Component, icon, nameLabel, holder, OnClick)

namespace {
constexpr float Height = 200, SelectedHeight = 240, SelectedScale = 1.2f, Rise = 31;
}

bool NavigationMenuItem::Change(bool isSelected, float width, bool initial) {
    if (std::exchange(_isSelected, isSelected) == isSelected)
        return false;
    auto layout = Object().Get<LayoutElement>();
    layout->preferredHeight = isSelected ? SelectedHeight : Height;
    Tween::KillAll(*holder);
    if (initial)
        SetWidth(width);
    else
        TweenExtensions::DOPreferredWidth(layout, width, 0.4f);
    nameLabel->SetActive(isSelected);
    holder->SetAnchoredPosition({0, isSelected ? Rise : 0});
    return true;
}

void NavigationMenuItem::SetWidth(float width) {
    auto layout = Object().Get<LayoutElement>();
    Tween::KillAll(*layout);
    layout->preferredWidth = width;
}

void NavigationMenuItem::OnSelected(float width, bool initial) {
    if (!Change(true, width, initial))
        return;
    if (initial)
        return holder->SetLocalScale(SelectedScale);
    TweenExtensions::DOFullScale(icon->Object(), Vector3::All(SelectedScale), 0.2f, 0.1f);
    Tween::Scale(holder, SelectedScale, 0.2f);
}

void NavigationMenuItem::OnDeselected(float width, bool initial) {
    if (Change(false, width, initial))
        holder->SetLocalScale(1);
}
