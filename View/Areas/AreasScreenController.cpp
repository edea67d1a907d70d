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

void OneAreaRenderer::OnDataChanged() {
    if (auto* area = AreasModel::Settings().GetAreaSettings(*DataAs<int64_t>()))
        UpdateAreaView(*area);
    else
        UpdateSolitaireLeagueView();
}

void OneAreaRenderer::UpdateAreaView(const OneAreaSettings& area) {
    auto& current = AreasModel::Instance().CurrentAreaData();
    bool isLater = area.Id > current.AreaId;
    bool isCurrent = area.Id == current.AreaId && !current.IsCompleted();
    background->SetSprite(isLater ? "area_renderer_disabled_background" : "area_renderer_bg");
    titleBannerBg->SetSprite(isLater ? "one_area_title_banner_disabled" : "renderer_title_banner");
    areaName->term = area.LocalizationKey();
    areaImage->SetSprite(area.PreviewImage());
    areaImageEffect->mode = isLater ? ColourMode::Grayscale : ColourMode::None;
    lockImage->SetActive(isLater);
    completedHolder->SetActive(!isLater && !isCurrent);
    slider->Object().SetActive(isCurrent);
    if (isCurrent) {
        float progress = static_cast<float>(current.userCompletedTasks.size()) / static_cast<float>(current.TotalTasks());
        slider->SetValue(progress);
        progressValue->SetText(LabelUtil::ToPercentage(progress));
    }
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

void OneAreaRenderer::OnBtnViewClicked() {
    auto* area = AreasModel::Settings().GetAreaSettings(*DataAs<int64_t>());
    if (!area)
        return;
    auto& current = AreasModel::Instance().CurrentAreaData();
    if (area->Id > current.AreaId)
        Toast::ShowTerm("Areas/room_not_completed");
    else if (area->Id < current.AreaId || (current.IsCompleted() && !area->HasChoices()))
        AreaCompletedPopup::Show(area->Id);
    else
        AreaController::Instance->ComeToBuildMode();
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

void OneAreaTaskRenderer::OnCompleteButtonClicked() { AreaController::Instance->ComeToBuildMode(); }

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

void AreasScreenController::ShowAreas() {
    auto& current = AreasModel::Instance().CurrentAreaData();
    std::vector<std::any> items{int64_t{0}};
    for (auto id = static_cast<int64_t>(AreasModel::Settings().NumberOfAreas()); id > 0; --id) {
        items.emplace_back(id);
        if (id == current.AreaId)
            items.insert(items.end(), current.activeTasks.begin(), current.activeTasks.end());
    }
    areasList->SetItems(std::move(items));
}

Routine AreasScreenController::FocusOnCurrentRoom() {
    co_await NextFrame();  // the list doesn't know its height before the next frame
    auto current = AreasModel::Instance().CurrentAreaData().AreaId;
    areasList->ShowItem(static_cast<int>(static_cast<int64_t>(AreasModel::Settings().NumberOfAreas()) + 1 - current), 0.5f);
}
