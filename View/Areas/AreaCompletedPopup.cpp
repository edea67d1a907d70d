#include "View/Areas/AreaCompletedPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Areas/AreasModel.h"

COMPONENT(AreaCompletedPopup, Popup, area3DHolder, btnEdit, btnEditOn, areaEditModeController, OnBtnEditTasks)

void AreaCompletedPopup::Show(int64_t areaId) { FromTemplate<AreaCompletedPopup>("UI/Popup/AreaCompletedPopup")->ShowRoom(areaId); }

// Shows a finished room. If its pieces have variants, the player can change them here. Otherwise, the pieces appear one after the other.
void AreaCompletedPopup::ShowRoom(int64_t areaId) {
    auto* area = AreaSettings::Instance().GetAreaSettings(areaId);
    auto room = AreaView::Place(area, area3DHolder);
    if (!room) {
        Close();
        return;
    }

    btnEdit->SetActive(area->HasChoices());
    if (!area->HasChoices()) {
        room->StartRoutine(room->AnimateCompleteSequence(area->GetTasksInCompletionOrder()));
        return;
    }

    if (auto* completedTasks = AreasModel::Instance().GetCompletedTasks(areaId))
        room->InitializeProgress(*completedTasks);
    areaEditModeController->Init(room, areaId, "CompletedRoomEdit");
    areaEditModeController->ShowTasks();
    UpdateEditButton();
}

void AreaCompletedPopup::OnBtnEditTasks() {
    if (areaEditModeController->IsInEditMode())
        areaEditModeController->OnExitClicked();
    else
        areaEditModeController->ShowTasks();
    UpdateEditButton();
}

void AreaCompletedPopup::UpdateEditButton() { btnEditOn->SetActive(!areaEditModeController->IsInEditMode()); }
