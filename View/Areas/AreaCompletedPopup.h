#pragma once

#include "View/Areas/AreaEditModeController.h"
#include "View/Popup/Popup.h"

// Shows a finished room, in which the player can choose other variants of the pieces. If no piece has variants, the popup replays how the
// room was built.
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
