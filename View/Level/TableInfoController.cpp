#include "View/Level/TableInfoController.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Level/LevelViewController.h"

COMPONENT(TableInfoController, LevelPart, title, description, visibleCanvases, OnBackgroundClicked)

void TableInfoController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    Object().SetActive(false);
}

// Dims the level and explains what the player has to do, for example to choose a card for a booster. The table and some other parts stay
// bright, because they are drawn above the dimming.
void TableInfoController::Show(std::string_view titleText, std::string_view descriptionText) {
    if (auto other = FindOther())
        other->Hide();  // both use the same canvases

    title->SetText(titleText);
    description->SetText(descriptionText);
    Object().SetActive(true);
    if (_shown)
        return;
    _shown = true;

    int order = SortingOrderAboveDimming;
    for (auto& canvas : visibleCanvases) {
        canvas->overrideSorting = true;
        canvas->sortingOrder = order;
        ++order;
    }
    _levelViewController->levelTableViewController->OnShownBoosterInfo();
}

Ref<TableInfoController> TableInfoController::FindOther() const {
    for (auto& info : _levelViewController->Object().FindAllInSubtree<TableInfoController>())
        if (info != this)
            return info;
    return {};
}

// Ends the dimming. The table and the other parts that were drawn above it (visibleCanvases) return to their usual drawing order.
void TableInfoController::Hide() {
    if (!_shown)
        return;
    _shown = false;

    for (auto& canvas : visibleCanvases)
        canvas->overrideSorting = false;
    Object().SetActive(false);
    _levelViewController->levelTableViewController->OnHideBoosterInfo();
    OnHidden();
}
