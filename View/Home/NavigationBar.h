#pragma once

#include "Engine/Lists/PagedScroll.h"
#include "View/Home/NavigationMenuItem.h"

// The tabs at the bottom of the main screen. The highlight follows the finger from page to page.
class NavigationBar : public Component {
public:
    Ref<SceneObject> highlightControl;
    Ref<PagedScroll> horizontalScrollSnap;
    std::vector<Ref<NavigationMenuItem>> menuItems;  // in the order of the pages
    float defaultFlexWidth = 1, selectedFlexWidth = 1.4f;
    int startingPage = 2;

    void Select(int page);
    int SelectedPage() const { return _selectedPage; }

private:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnRectChanged() override;
    void OnSelectedPage(int page, bool initial);
    void ShowHighlight();
    float WidthOf(bool isSelected) const;

    int _selectedPage = -1;
};
