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
    for (auto& part : revealAnimations)
        part->ReturnAnimation();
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

void AreaEditModeController::InitButtons() {
    RemoveButtons();
    auto* area = AreaSettings::Instance().GetAreaSettings(_areaId);
    auto* standing = AreasModel::Instance().GetCompletedTasks(_areaId);
    if (!area || !standing)
        return;
    for (auto& done : *standing) {
        auto* task = area->GetTaskSettings(done.TaskId);
        auto piece = _areaView->Get(done.TaskId);
        if (!task || !task->HasChoices() || !piece)
            continue;
        auto button = SceneObject::FromTemplate(editTaskButtonMould, buttonHolder)->Get<AreaEditTaskButton>();
        _areaButtons.push_back(button);
        button->FollowTask(done.TaskId, piece);
        button->clicked.Subscribe(*this, [this](int taskId) { StartRoutine(OnEditClicked(taskId)); });
    }
}

void AreaEditModeController::RemoveButtons() {
    for (auto& button : _areaButtons)
        if (button)
            button->Object().Destroy();
    _areaButtons.clear();
}

int AreaEditModeController::SavedChoice(int taskId) const {
    if (auto* standing = AreasModel::Instance().GetCompletedTasks(_areaId))
        for (auto& done : *standing)
            if (done.TaskId == taskId)
                return done.ChoiceId;
    return OneAreaTaskSettings::NoChoice;
}

Routine AreaEditModeController::OnEditClicked(int taskId) {
    auto piece = _areaView->Get(taskId);
    RemoveButtons();
    for (auto& part : revealAnimations)
        part->HideAnimation();
    auto* task = AreaSettings::Instance().GetAreaSettings(_areaId)->GetTaskSettings(taskId);
    choiceController->Init(piece, *task, std::max(0, SavedChoice(taskId)), true);
    co_await Until([picker = choiceController] { return !picker->IsOpen(); });
    if (int choice = choiceController->ConfirmedChoiceId(); choice != OneAreaTaskSettings::NoChoice)
        AreasModel::Instance().UpdateTaskChoice(_areaId, taskId, choice, _source);
    piece->CompleteFullGraphNoAnimation(SavedChoice(taskId));
    ShowTasks();
}
