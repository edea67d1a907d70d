#pragma once

#include "Engine/Input/TouchHandler.h"
#include "View/Areas/AreaBuildModeController.h"

// What the player does with the room: it lies over the home screen while somebody furnishes, and keeps all swipes from the
// pages below.
class AreaTasksController : public Component, public TouchHandler {
public:
    Ref<AreaBuildModeController> buildModeController;
    Event<> closed{"build mode closed"};

    bool IsBuildingActive() const { return _isBuildingActive; }
    void ShowBuildMode(Ref<AreaView> areaView);
    void OnCloseClicked();

private:
    void OnCreated() override;
    void OnUpdate() override;
    bool TakesDrags() const override { return true; }

    bool _isBuildingActive = false;
};
