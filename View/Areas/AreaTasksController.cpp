#include "View/Areas/AreaTasksController.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Home/MainScreenController.h"

COMPONENT(AreaTasksController, Component, buildModeController, OnCloseClicked)

void AreaTasksController::OnCreated() { buildModeController->OnAreaFinished.Subscribe(*this, &AreaTasksController::OnCloseClicked); }

// It may have been opened from another page, or while a second finger was still swiping.
void AreaTasksController::OnUpdate() {
    if (auto main = MainScreenController::Instance; _isBuildingActive && !main->IsHomeScreenSelected())
        main->NavigateToHomeScreen();
}

void AreaTasksController::ShowBuildMode(Ref<AreaView> areaView) {
    _isBuildingActive = true;
    Object().SetActive(true);
    buildModeController->Open(areaView);
}

void AreaTasksController::OnCloseClicked() {
    if (!std::exchange(_isBuildingActive, false))
        return;
    buildModeController->Close();
    Object().SetActive(false);
    closed.Raise();
}
