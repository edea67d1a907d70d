#include "View/Level/WastePileOverdrawController.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Level/LevelViewController.h"

COMPONENT(WastePileOverdrawController, Component, MaxVisibleChildrens)

void WastePileOverdrawController::OnStarted() { _levelViewController = Object().FindInAncestors<LevelViewController>(); }

void WastePileOverdrawController::OnChildrenChanged() {
    if (_isUpdating || !_levelViewController || !_levelViewController->HasEngine())
        return;

    _isUpdating = true;  // changing the order below would call this function again
    Finally finish([this] { _isUpdating = false; });
    UpdateChildrenSiblingIndex();
    UpdateOverdraw();
}

// Draws the cards of the waste pile in the order in which they were played. Leaves out cards that are flying.
void WastePileOverdrawController::UpdateChildrenSiblingIndex() {
    int index = 0;
    for (auto* card : _levelViewController->SolitaireEngine().WastePileController.WasterCards) {
        auto view = _levelViewController->stockViewController->GetWastedCardViewRendererById(card->Id);
        if (view && view->Object().Parent() == &Object())
            view->Object().SetSiblingIndex(index);
        ++index;
    }
}

// Only draws the top cards of the waste pile, which cover the others, and cards that still move.
void WastePileOverdrawController::UpdateOverdraw() {
    auto children = Object().Children();
    int firstVisible = static_cast<int>(children.size()) - MaxVisibleChildrens + 1;
    for (int i = 0; i < static_cast<int>(children.size()); ++i) {
        auto& child = children[static_cast<size_t>(i)];
        child->SetActive(i >= firstVisible || Tween::ExistsFor(*child));
    }
}
