#pragma once

#include "Engine/Input/TouchHandler.h"
#include "View/Areas/AreaBuildModeController.h"
#include "View/Areas/AreaEditModeController.h"

// Switches between build mode and edit mode, which lie over the home screen. While one of the two modes is open, this object takes all
// swipes, so that the pages below don't scroll.
class AreaTasksController : public Component, public TouchHandler {
public:
    Ref<AreaBuildModeController> buildModeController;
    Ref<AreaEditModeController> editModeController;
    Ref<SceneObject> btnEdit;
    Event<> closed{"build mode closed"};

    bool IsBuildingActive() const { return _isBuildingActive; }
    void ShowBuildMode(Ref<AreaView> areaView);
    void OnCloseClicked();

private:
    void OnCreated() override;
    void OnUpdate() override;
    bool AcceptsPresses() const override { return false; }
    bool AcceptsDrags() const override { return true; }
    void UpdateEditButton();
    void OnEditClicked();

    Ref<AreaView> _areaView;
    bool _isBuildingActive = false;
};
