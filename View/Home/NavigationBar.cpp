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
    OnSelectedPage(startingPage, /*initial=*/true);
}

// Selects the new page as soon as the player lifts the finger after a swipe.
void NavigationBar::OnUpdate() {
    OnSelectedPage(horizontalScrollSnap->TargetPage(), /*initial=*/false);
    ShowHighlight();
}

void NavigationBar::Select(int page) {
    horizontalScrollSnap->GoTo(page);
    OnSelectedPage(page, /*initial=*/false);
}

// Makes the tab of the page larger than the others, and tells the page that it was selected. `initial`: without an animation.
void NavigationBar::OnSelectedPage(int page, bool initial) {
    if (page == _selectedPage)
        return;
    _selectedPage = page;

    for (size_t i = 0; i < menuItems.size(); ++i)
        if (static_cast<int>(i) != page)
            menuItems[i]->OnDeselected(WidthOf(/*isSelected=*/false), initial);
    menuItems[static_cast<size_t>(page)]->OnSelected(WidthOf(/*isSelected=*/true), initial);

    MainScreenController::Instance->OnSelectedScreen(page);
}

// Returns the width with which all tabs together fill the bar. The selected one is wider.
float NavigationBar::WidthOf(bool isSelected) const {
    float unit = Object().Size().x / (selectedFlexWidth + defaultFlexWidth * static_cast<float>(menuItems.size() - 1));
    return unit * (isSelected ? selectedFlexWidth : defaultFlexWidth);
}

void NavigationBar::OnRectChanged() {
    for (size_t i = 0; i < menuItems.size(); ++i)
        menuItems[i]->SetWidth(WidthOf(static_cast<int>(i) == _selectedPage));
    highlightControl->SetSizeDelta({WidthOf(/*isSelected=*/true), highlightControl->SizeDelta().y});
}

// Moves the highlight along the bar while the player swipes from page to page.
void NavigationBar::ShowHighlight() {
    size_t lastPage = std::max<size_t>(2, menuItems.size()) - 1;
    float scrolledPart = horizontalScrollSnap->Place() / static_cast<float>(lastPage);  // from 0 at the first page to 1 at the last one
    float maxDistance = Object().Size().x - highlightControl->Size().x;
    highlightControl->SetAnchoredPosition({(scrolledPart - 0.5f) * maxDistance, highlightControl->AnchoredPosition().y});
}
