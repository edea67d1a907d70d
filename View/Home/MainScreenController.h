#pragma once

#include "View/Home/NavigationBar.h"
#include "View/Home/NavigationScreenView.h"

class HomeScreenController;

// The root of the main scene, with its pages and their navigation bar. Enables taps when the scene begins and when it ends,
// because the home screen disables and enables them in between.
class MainScreenController : public Component {
public:
    static inline Ref<MainScreenController> Instance;  // empty outside the main scene

    Ref<CanvasGroup> canvas;  // the bar and all pages, but no popups
    Ref<HomeScreenController> homeScreen;
    Ref<::NavigationBar> navigationBar;
    std::vector<Ref<NavigationScreenView>> screens;
    Ref<SceneObject> backgroundFill;

    // For popups that cover the whole screen: hide the main screen until the last of these popups has closed.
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
    void SetVisible(bool isShown);

    int _coveringPopups = 0;
};
