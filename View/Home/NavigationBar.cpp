#include "View/Home/NavigationBar.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Home/MainScreenController.h"

COMPONENT(NavigationBar, Component, highlightControl, horizontalScrollSnap, menuItems, defaultFlexWidth, selectedFlexWidth, startingPage)

void NavigationBar::OnCreated() {
    for (size_t i = 0; i < menuItems.size(); ++i)
        menuItems[i]->clicked.Subscribe(*this, [this, page = static_cast<int>(i)] { Select(page); });
}

void NavigationBar::OnStarted() {
    horizontalScrollSnap->GoTo(startingPage, true);
    OnSelectedPage(startingPage, true);
}

// Selects the new page as soon as the player lifts the finger after a swipe.
void NavigationBar::OnUpdate() {
    OnSelectedPage(horizontalScrollSnap->ComingPage(), false);
    ShowHighlight();
}

void NavigationBar::Select(int page) {
    horizontalScrollSnap->GoTo(page);
    OnSelectedPage(page, false);
}

void NavigationBar::OnSelectedPage(int page, bool initial) {
    if (std::exchange(_selectedPage, page) == page)
        return;
    for (size_t i = 0; i < menuItems.size(); ++i)
        if (static_cast<int>(i) != page)
            menuItems[i]->OnDeselected(WidthOf(false), initial);
    menuItems[static_cast<size_t>(page)]->OnSelected(WidthOf(true), initial);
    MainScreenController::Instance->OnSelectedScreen(page);
}

float NavigationBar::WidthOf(bool isSelected) const {
    float unit = Object().Size().x / (selectedFlexWidth + defaultFlexWidth * static_cast<float>(menuItems.size() - 1));
    return unit * (isSelected ? selectedFlexWidth : defaultFlexWidth);
}

void NavigationBar::OnRectChanged() {
    for (size_t i = 0; i < menuItems.size(); ++i)
        menuItems[i]->SetWidth(WidthOf(static_cast<int>(i) == _selectedPage));
    highlightControl->SetSizeDelta({WidthOf(true), highlightControl->SizeDelta().y});
}

void NavigationBar::ShowHighlight() {
    float way = Object().Size().x - highlightControl->Size().x;
    float place = horizontalScrollSnap->Place() / static_cast<float>(std::max<size_t>(2, menuItems.size()) - 1);
    highlightControl->SetAnchoredPosition({(place - 0.5f) * way, highlightControl->AnchoredPosition().y});
}
