#pragma once

#include "View/Areas/AreaEditModeController.h"
#include "View/Popup/Popup.h"

// A finished room, to look at and to restyle. One without variants is built once more before the player's eyes.
class AreaCompletedPopup : public Popup {
public:
    Ref<SceneObject> area3DHolder, btnEdit, btnEditOn;
    Ref<AreaEditModeController> areaEditModeController;

    static void Show(int64_t areaId);

private:
    void ShowRoom(int64_t areaId);
    void OnBtnEditTasks();
    void UpdateEditButton();
};
