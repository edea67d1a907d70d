#include "View/Areas/AreasScreenController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Areas/AreasModel.h"
#include "View/Areas/AreaCompletedPopup.h"
#include "View/Areas/AreaController.h"
#include "View/Common/LabelUtil.h"
#include "View/Common/Toast.h"

COMPONENT(OneAreaRenderer, SpoolRenderer, background, areaImage, titleBannerBg, areaName, progressValue, slider, lockImage, completedHolder,
          areaImageEffect, OnBtnViewClicked)
COMPONENT(OneAreaTaskRenderer, SpoolRenderer, taskName, potionsCost, icon, OnCompleteButtonClicked)
COMPONENT(AreasList, Spool, taskTemplate)
COMPONENT(AreasScreenController, NavigationScreenView, areasList)

// ---- Room

// Shows a room in the list. The first row has no room: it shows the Garden League, the competition after the last room.
void OneAreaRenderer::OnDataChanged() {
    if (auto* area = AreasModel::Settings().GetAreaSettings(*DataAs<int64_t>()))
        UpdateAreaView(*area);
    else
        UpdateSolitaireLeagueView();
}

// Shows a locked room in grey, the current one with its progress, and a finished one as completed.
void OneAreaRenderer::UpdateAreaView(const OneAreaSettings& area) {
    auto& current = AreasModel::Instance().CurrentAreaData();
    bool isLocked = area.Id > current.AreaId;
    bool isCurrent = area.Id == current.AreaId && !current.IsCompleted();

    background->SetSprite(isLocked ? "area_renderer_disabled_background" : "area_renderer_bg");
    titleBannerBg->SetSprite(isLocked ? "one_area_title_banner_disabled" : "renderer_title_banner");
    areaName->term = area.LocalizationKey();
    areaImage->SetSprite(area.PreviewImage());
    areaImageEffect->mode = isLocked ? ColourMode::Grayscale : ColourMode::None;

    lockImage->SetActive(isLocked);
    completedHolder->SetActive(!isLocked && !isCurrent);
    slider->Object().SetActive(isCurrent);
    if (!isCurrent)
        return;

    float progress = static_cast<float>(current.userCompletedTasks.size()) / static_cast<float>(current.TotalTasks());
    slider->SetValue(progress);
    progressValue->SetText(LabelUtil::ToPercentage(progress));
}

void OneAreaRenderer::UpdateSolitaireLeagueView() {
    background->SetSprite("garden_league_renderer_bg");
    titleBannerBg->SetSprite("garden_league_title_banner_bg");
    areaName->term = "solitaire_league_name";
    areaImage->SetSprite("solitaire_league_bg");
    areaImageEffect->mode = ColourMode::None;
    for (auto& part : {lockImage, completedHolder, Ref<SceneObject>(slider->Object())})
        part->SetActive(false);
}

// Opens the room. The current one opens in build mode, where its pieces can be built or changed. A finished one opens in a popup.
void OneAreaRenderer::OnBtnViewClicked() {
    auto* area = AreasModel::Settings().GetAreaSettings(*DataAs<int64_t>());
    if (!area)
        return;

    auto& current = AreasModel::Instance().CurrentAreaData();
    if (area->Id > current.AreaId) {
        Toast::ShowTerm("Areas/room_not_completed");
        return;
    }

    bool canBuildOrEdit = area->Id == current.AreaId && (!current.IsCompleted() || area->HasChoices());
    if (canBuildOrEdit)
        AreaController::Instance->OpenBuildMode();
    else
        AreaCompletedPopup::Show(area->Id);
}

// ---- Piece

void OneAreaTaskRenderer::OnDataChanged() {
    auto* task = AreasModel::Instance().CurrentAreaData().GetTaskSettings(*DataAs<int32_t>());
    if (!task)
        return;

    taskName->SetText(task->GetLocalizedName());
    potionsCost->SetText(Compose(task->Price));
    icon->SetSprite(task->ImageId);
}

void OneAreaTaskRenderer::OnCompleteButtonClicked() { AreaController::Instance->OpenBuildMode(); }

// ---- Page

std::string AreasList::GetRendererForItem(const std::any& item, int) {
    return item.type() == typeid(int32_t) ? taskTemplate.path : rowTemplate.path;
}

void AreasScreenController::OnStarted() {
    ShowAreas();
    AreasModel::Instance().ModelUpdated.Subscribe(*this, &AreasScreenController::ShowAreas);
    AreasModel::Instance().ArenaUnlocked.Subscribe(*this, [this] { StartRoutine(FocusOnCurrentRoom()); });
    StartRoutine(FocusOnCurrentRoom());
}

// Lists the Garden League, then all rooms from the last to the first. Below the current room are its pieces that can be built now. Rooms
// and pieces only differ by the type of their ids in the list: int64_t for a room, int32_t for a piece.
void AreasScreenController::ShowAreas() {
    auto& current = AreasModel::Instance().CurrentAreaData();
    constexpr int64_t GardenLeague = 0;
    std::vector<std::any> items{GardenLeague};
    for (auto id = static_cast<int64_t>(AreasModel::Settings().NumberOfAreas()); id > 0; --id) {
        items.emplace_back(id);
        if (id == current.AreaId)
            items.insert(items.end(), current.activeTasks.begin(), current.activeTasks.end());
    }
    areasList->SetItems(std::move(items));
}

Routine AreasScreenController::FocusOnCurrentRoom() {
    co_await NextFrame();  // the list doesn't know its height before the next frame

    // ShowAreas() puts the Garden League into row 0. Below it are the rooms, from the last one to the first.
    auto roomCount = static_cast<int64_t>(AreasModel::Settings().NumberOfAreas());
    int64_t row = roomCount + 1 - AreasModel::Instance().CurrentAreaData().AreaId;
    areasList->ShowItem(static_cast<int>(row), 0.5f);
}
