#pragma once

#include "View/Areas/AreaTasksController.h"

// The room behind the home screen, as far as the player has furnished it, and the button that leads on.
class AreaController : public Component {
public:
    static inline Ref<AreaController> Instance;  // none outside the main scene

    Ref<SceneObject> area3DHolder, noRoom, btnTasks, progressHolder, newAreaVfx;
    Ref<SceneObject> standInHolder;  // for what takes the place of btnTasks (RoomButtonStandIn.h)
    Ref<Label> areaLabel, progressLabel;
    std::vector<Ref<AreaPrepareRevealAnimation>> prepareAnimation;  // what slides away while somebody furnishes; also the tabs
    Ref<AreaTasksController> areaTasksController;
    Ref<AreaView> area3DView;  // none when the room can't be shown

    // While the player furnishes, or is on the way there, nothing opens by itself.
    static bool IsAnimating() { return Instance && (Instance->_coming.IsRunning() || Instance->areaTasksController->IsBuildingActive()); }

    void OnTasksClicked();  // on to the next piece, or the next room
    void ShowBuildMode();
    void ComeToBuildMode() { _coming = StartRoutine(Come()); }  // from another page

    void DoInstantHideUI();
    void ReturnUIAnimation();

private:
    void OnCreated() override { Instance = *this; }
    void OnStarted() override;
    void Initialize();
    void Refresh();
    void ShowButton();
    void UpdateProgress();
    void PulseOnce();
    void StopPulse();
    void OnBuildModeClosed();
    Routine Celebrate();
    Routine Come();

    struct StandIn {
        bool (*isThere)();
        Ref<SceneObject> button;
    };
    std::vector<StandIn> _standIns;
    Tween _newAreaSequence;
    RunningRoutine _coming;
};
