#pragma once

#include "View/Home/NavigationBar.h"
#include "View/Home/NavigationScreenView.h"

class HomeScreenController;

// The shell of the main scene: the pages with their bar. Home switches touches off and on; they are on when the scene begins and
// when it ends.
class MainScreenController : public Component {
public:
    static inline Ref<MainScreenController> Instance;  // none outside the main scene

    Ref<CanvasGroup> canvas;  // the bar and all pages, but no popups
    Ref<HomeScreenController> homeScreen;
    Ref<::NavigationBar> navigationBar;
    std::vector<Ref<NavigationScreenView>> screens;
    Ref<SceneObject> backgroundFill;

    // Below popups that cover all of it, until the last of them has gone.
    void BlockInput();
    void UnblockInput();

    int SelectedScreenIndex() const { return navigationBar->SelectedPage(); }
    Ref<NavigationScreenView> SelectedScreen() const;
    bool IsHomeScreenSelected() const;
    void NavigateToHomeScreen() { navigationBar->Select(HomePage); }
    void NavigateToGuild() { navigationBar->Select(GuildPage); }
    void OnSelectedScreen(int index);

private:
    static constexpr int HomePage = 2, GuildPage = 3;

    void OnCreated() override;
    void OnDestroyed() override;
    void OnLateUpdate() override;
    void SetShown(bool isShown);

    int _covers = 0;
};
