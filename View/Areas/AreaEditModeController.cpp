#include "View/Areas/AreaEditModeController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Areas/AreasModel.h"

COMPONENT(AreaEditTaskButton, AreaTaskButton)
COMPONENT(AreaEditModeController, Component, choiceController, revealAnimations, editTaskButtonMould, buttonHolder, OnExitClicked)

void AreaEditModeController::Init(Ref<AreaView> areaView, int64_t areaId, std::string source) {
    _areaView = areaView;
    _areaId = areaId;
    _source = std::move(source);
}

void AreaEditModeController::ShowTasks() {
    Object().SetActive(true);
    for (auto& bar : revealAnimations)
        bar->ReturnAnimation();
    InitButtons();
}

// Does nothing while the player is choosing a variant. The player has to confirm or close the choice first.
void AreaEditModeController::OnExitClicked() {
    if (!IsInEditMode() || choiceController->IsOpen())
        return;

    Object().SetActive(false);
    RemoveButtons();
    OnEditModeClosed.Raise();
}

// Shows a button with a brush over each built piece that has several variants.
void AreaEditModeController::InitButtons() {
    RemoveButtons();
    auto* area = AreaSettings::Instance().GetAreaSettings(_areaId);
    auto* completedTasks = AreasModel::Instance().GetCompletedTasks(_areaId);
    if (!area || !completedTasks)
        return;

    for (auto& completed : *completedTasks) {
        auto* task = area->GetTaskSettings(completed.TaskId);
        auto piece = _areaView->FindPiece(completed.TaskId);
        if (!task || !task->HasChoices() || !piece)
            continue;

        auto button = SceneObject::FromTemplate(editTaskButtonMould, buttonHolder)->Get<AreaEditTaskButton>();
        _areaButtons.push_back(button);
        button->FollowTask(completed.TaskId, piece);
        button->clicked.Subscribe(*this, [this](int taskId) { StartRoutine(OnEditClicked(taskId)); });
    }
}

void AreaEditModeController::RemoveButtons() {
    for (auto& button : _areaButtons)
        if (button)
            button->Object().Destroy();
    _areaButtons.clear();
}

// Returns the variant in which the player has built this piece.
int AreaEditModeController::SavedChoice(int taskId) const {
    auto* completedTasks = AreasModel::Instance().GetCompletedTasks(_areaId);
    if (!completedTasks)
        return OneAreaTaskSettings::NoChoice;

    for (auto& completed : *completedTasks)
        if (completed.TaskId == taskId)
            return completed.ChoiceId;
    return OneAreaTaskSettings::NoChoice;
}

// Lets the player choose another variant of a piece. If the player closes the choice without confirming it, the piece keeps its variant.
Routine AreaEditModeController::OnEditClicked(int taskId) {
    auto piece = _areaView->FindPiece(taskId);
    RemoveButtons();
    for (auto& bar : revealAnimations)
        bar->HideAnimation();

    auto* task = AreaSettings::Instance().GetAreaSettings(_areaId)->GetTaskSettings(taskId);
    int selectedChoice = std::max(0, SavedChoice(taskId));  // the first variant if none is saved
    choiceController->Init(piece, *task, selectedChoice, /*hasClose=*/true);
    co_await Until([picker = choiceController] { return !picker->IsOpen(); });

    int confirmedChoice = choiceController->ConfirmedChoiceId();
    if (confirmedChoice != OneAreaTaskSettings::NoChoice)
        AreasModel::Instance().UpdateTaskChoice(_areaId, taskId, confirmedChoice, _source);
    piece->CompleteFullGraphNoAnimation(SavedChoice(taskId));  // replaces the variant that the player has tried on last
    ShowTasks();
}
