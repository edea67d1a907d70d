#include "View/Home/NavigationMenuItem.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(NavigationMenuItem, Component, icon, nameLabel, holder, OnClick)

namespace {
constexpr float Height = 200, SelectedHeight = 240, SelectedScale = 1.2f, Rise = 31;
}

// Gives the tab the size for its new state, and shows its name if it is selected. Returns false if nothing has changed.
bool NavigationMenuItem::ChangeSelection(bool isSelected, float width, bool initial) {
    if (_isSelected == isSelected)
        return false;
    _isSelected = isSelected;

    auto layout = Object().Get<LayoutElement>();
    layout->preferredHeight = isSelected ? SelectedHeight : Height;
    Tween::KillAll(*holder);  // OnSelected() may still be enlarging it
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

// Makes the contents of the tab larger. If the player has selected it, the icon also grows for a moment and returns to its size.
void NavigationMenuItem::OnSelected(float width, bool initial) {
    bool hasChanged = ChangeSelection(/*isSelected=*/true, width, initial);
    if (!hasChanged)
        return;

    if (initial) {
        holder->SetLocalScale(SelectedScale);
        return;
    }
    TweenExtensions::DOFullScale(icon->Object(), Vector3::All(SelectedScale), 0.2f, 0.1f);
    Tween::Scale(holder, SelectedScale, 0.2f);
}

void NavigationMenuItem::OnDeselected(float width, bool initial) {
    bool hasChanged = ChangeSelection(/*isSelected=*/false, width, initial);
    if (hasChanged)
        holder->SetLocalScale(1);
}
