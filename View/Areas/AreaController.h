#pragma once

#include "View/Areas/AreaTasksController.h"

// Shows the current room behind the home screen, and the button that opens build mode or unlocks the next room.
class AreaController : public Component {
public:
    static inline Ref<AreaController> Instance;  // empty outside the main scene

    Ref<SceneObject> area3DHolder, noRoom, btnTasks, progressHolder, newAreaVfx;
    Ref<SceneObject> standInHolder;  // parent of the buttons that can replace btnTasks (RoomButtonStandIn.h)
    Ref<Label> areaLabel, progressLabel;
    std::vector<Ref<AreaPrepareRevealAnimation>> prepareAnimation;  // bars hidden in build mode; OnStarted() adds the navigation bar
    Ref<AreaTasksController> areaTasksController;
    Ref<AreaView> area3DView;  // empty if the room can't be shown

    // Returns true while build mode is open or about to open. No popup may open by itself then.
    static bool IsAnimating() {
        return Instance && (Instance->_openingBuildMode.IsRunning() || Instance->areaTasksController->IsBuildingActive());
    }

    void OnTasksClicked();  // opens build mode, or the popup that unlocks the next room
    void ShowBuildMode();
    void OpenBuildMode() { _openingBuildMode = StartRoutine(OpenHomePageAndBuildMode()); }  // changes to the home page first

    void DoInstantHideUI();
    void ReturnUIAnimation();

private:
    void OnCreated() override { Instance = *this; }
    void OnStarted() override;
    void Initialize();
    void Refresh();
    void ShowButton();
    void UpdateProgress();
    void StartPulseIfFirstTime();
    void StopPulse();
    void OnBuildModeClosed();
    Routine CelebrateNewRoom();
    Routine OpenHomePageAndBuildMode();

    struct StandIn {
        bool (*shouldShow)();
        Ref<SceneObject> button;
    };
    std::vector<StandIn> _standIns;
    Tween _newAreaSequence;
    RunningRoutine _openingBuildMode;
};
