#include "View/Areas/AreaBuildModeController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Areas/AreasModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Words.h"
#include "View/Areas/AreaCongrulationPopup.h"
#include "View/Areas/PlayLevelStarsPopup.h"
#include "View/Common/RapidTapFilter.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(AreaBuildModeController, Component, taps, revealAnimations, choiceController, areaTaskCompleteButtonMould, flyVfx, buttonHolder,
          btnFullyComplete, imgChest, lblTitle, lblStars, lblProgress, lblFullComplete, progressSlider, OnBtnFullyComplete, OnChestClicked)

static AreasModel& Model() { return AreasModel::Instance(); }

void AreaBuildModeController::Open(Ref<AreaView> areaView) {
    _areaView = areaView;
    Object().SetActive(true);
    taps->interactable = true;
    for (auto& part : revealAnimations)
        part->DoInstantHide();
    ReturnBars();
    UpdateProgress(false);
    imgChest->SetActive(!Model().CurrentAreaData().IsCompleted());  // the player has already got the chest of a completed room
    InitButtons();
}

void AreaBuildModeController::Close() {
    RemoveButtons();
    choiceController->Close();
    Object().SetActive(false);
}

void AreaBuildModeController::HideBars() {
    for (auto& part : revealAnimations)
        part->HideAnimation();
}

void AreaBuildModeController::ReturnBars() {
    for (auto& part : revealAnimations)
        part->ReturnAnimation();
}

void AreaBuildModeController::UpdateProgress(bool animateSlider) {
    auto& current = Model().CurrentAreaData();
    lblTitle->term = current.Settings()->LocalizationKey();
    lblStars->SetText(Compose(WalletModel::Instance().Stars()));
    auto done = current.userCompletedTasks.size();
    lblProgress->SetText(Compose(done, "/", current.TotalTasks()));
    float part = static_cast<float>(done) / static_cast<float>(current.TotalTasks());
    if (animateSlider)
        TweenExtensions::DoSlide(progressSlider, part, 0.3f);
    else
        progressSlider->SetValue(part);
}

// ---- Prices

void AreaBuildModeController::InitButtons() {
    RemoveButtons();
    _areaView->DrawNewChalk(Model().CurrentAreaData());
    btnFullyComplete->SetActive(Model().CanFullyComplete());
    lblFullComplete->SetText(Compose(Model().GetUncompletedTasksSumStars()));
    if (Model().CurrentAreaData().TotalTasks() == 1)
        return;  // the button that completes the whole room shows the price
    for (auto* task : Model().GetTasksWithPrices()) {
        auto piece = _areaView->Get(task->Id);
        if (!piece)
            continue;
        auto button = SceneObject::FromTemplate(areaTaskCompleteButtonMould, buttonHolder)->Get<AreaTaskCompleteButton>();
        _areaButtons.push_back(button);
        button->Init(*task, WalletModel::Instance().Stars() >= task->Price);
        button->FollowTask(task->Id, piece);
        button->clicked.Subscribe(*this, &AreaBuildModeController::OnAreaClicked);
    }
}

void AreaBuildModeController::RemoveButtons() {
    for (auto& button : _areaButtons)
        button->Object().Destroy();
    _areaButtons.clear();
}

bool AreaBuildModeController::HasStars(int64_t price) {
    if (WalletModel::Instance().Stars() >= price)
        return true;
    PlayLevelStarsPopup::Show(true);
    return false;
}

// ---- Building

void AreaBuildModeController::OnAreaClicked(int taskId) {
    auto* task = Model().CurrentAreaData().GetTaskSettings(taskId);
    if (task && HasStars(task->Price))
        StartRoutine(Undisturbed(AreaSequence(taskId)));
}

void AreaBuildModeController::OnBtnFullyComplete() {
    if (RapidTapFilter::Accepts(*lblFullComplete->Object().Parent()) && HasStars(Model().GetUncompletedTasksSumStars()))
        StartRoutine(Undisturbed(FullAreaSequence()));
}

// Runs the flow with disabled taps and hidden bars. If the flow throws, draws the room again as it is saved, so that the player can go on.
Routine AreaBuildModeController::Undisturbed(Routine flow) {
    taps->interactable = false;
    Finally open([this] { taps->interactable = true; });
    RemoveButtons();
    HideBars();
    if (!co_await Guard("build mode", std::move(flow))) {
        choiceController->Close();
        _areaView->InitializeProgress(Model().CurrentAreaData());
    }
    if (Model().CurrentAreaData().IsCompleted())
        OnAreaFinished.Raise();
    else {
        ReturnBars();
        UpdateProgress(true);
        InitButtons();
    }
}

Routine AreaBuildModeController::AreaSequence(int taskId) {
    auto& current = Model().CurrentAreaData();
    auto piece = _areaView->Get(taskId);
    int choice = OneAreaTaskSettings::NoChoice;
    if (auto& task = *current.GetTaskSettings(taskId); task.HasChoices()) {
        choiceController->Init(piece, task, task.ChoiceSettings.front().ChoiceId, false);
        co_await Until([picker = choiceController] { return !picker->IsOpen(); });
        choice = choiceController->ConfirmedChoiceId();
    }
    auto* task = current.GetTaskSettings(taskId);  // ask again: newer settings may have been downloaded during the wait
    if (!task || (task->HasChoices() && choice == OneAreaTaskSettings::NoChoice))
        throw std::runtime_error("nothing was chosen");
    Model().ClaimTask(*task, choice);
    auto rewards = Model().ShowNewTasks().Rewards;

    piece->PlayPopSoundIfDefined();
    co_await piece->AnimationSequence(choice, true, 1);
    co_await Seconds(0.25);
    OnClaimedTaskAnimFinished.Raise();
    co_await ShowProgress(piece->Object());
    if (current.IsCompleted())
        co_await FinishAreaSequence(std::move(rewards));
}

Routine AreaBuildModeController::FullAreaSequence() {
    std::vector<int> tasks;
    for (auto* task : Model().GetAllUncompletedTaskSettings(true))
        tasks.push_back(task->Id);
    Model().AutoCompleteFully();
    auto rewards = Model().ShowNewTasks().Rewards;

    for (int id : tasks)
        if (auto piece = _areaView->Get(id)) {
            piece->PlayPopSoundIfDefined();
            auto* done = Model().CurrentAreaData().GetCompletedTask(id);
            co_await piece->AnimationSequence(done ? done->ChoiceId : OneAreaTaskSettings::NoChoice, true, 1.5f);
        }
    co_await Seconds(0.4);
    TutorialModel::Instance().FinishTutorial(TutorialStep::ForceCompleteArea, true);
    OnClaimedTaskAnimFinished.Raise();
    co_await ShowProgress(btnFullyComplete->Parent());
    co_await FinishAreaSequence(std::move(rewards));
}

// Lets a star fly from the new piece into the progress bar, then fills the bar.
Routine AreaBuildModeController::ShowProgress(Ref<SceneObject> from) {
    ReturnBars();
    btnFullyComplete->SetActive(false);
    co_await Seconds(0.4);
    auto star = SceneObject::FromTemplate(flyVfx, Object());
    Finally gone([star] {
        if (star)
            star->Destroy();
    });
    auto place = from->WorldRect().Centre();
    star->SetPosition({place.x, place.y, 0});
    star->SetLocalScale(0);
    Tween::Scale(star, 1, 0.3f).Ease(Ease::OutBack);
    AudioManager::Instance().PlaySfx("Area/area_star_fly");
    auto fill = progressSlider->fill->WorldRect();
    co_await Tween::Jump(star, {fill.max.x, fill.Centre().y, 0}, 40, 1, 0.6f);
    star->Destroy();
    UpdateProgress(true);
    co_await Seconds(0.2);
}

Routine AreaBuildModeController::FinishAreaSequence(std::vector<Reward> rewards) {
    auto noPopups = [] { return PopupManager::Instance().NumOfPopups() == 0; };
    co_await Seconds(0.2);
    co_await TweenExtensions::DOFullScale(imgChest, Vector3::All(1.1f), 0.2f, 0.1f);
    HideBars();
    RewardsPopup::Show(rewards, {}, {.term = "Areas/area_rewards"});
    co_await Seconds(0.2);
    co_await Until(noPopups);
    AreaCongrulationPopup::Show();  // without a pause, so that the screen stays dimmed between the two popups
    co_await Until(noPopups);
}

void AreaBuildModeController::OnChestClicked() {
    auto& current = Model().CurrentAreaData();
    auto left = Compose(current.TotalTasks() - static_cast<int>(current.userCompletedTasks.size()));
    RewardContainerTooltip::ShowDefaultTooltip(Model().GetCurrentAreaRewards(), *imgChest, TooltipPosition::Top,
                                               StringExtensions::SwapPlaceholders(Words::Translate("tasks_chest_tooltip"), {left}));
}
