/*
 * Plays the purchase of a wildcard and its undo. The purchase creates a view, registers it with
 * the stock under the card's id and lets it jump to the waste; the undo finds the view by that id,
 * unregisters it, flies it back and destroys it. The undo may begin during the jump, so each
 * routine checks the view again after waiting.
 */
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Wildcard/WildCardViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"
#include "View/Level/TableViewFactory.h"
#include "View/Level/WildcardViewController.h"

namespace {
// Moves the new card exactly over the card's picture on the wildcard button, at the same size.
void MoveOntoButton(SceneObject& card, LevelViewController& level) {
    auto button = level.FindPart<WildcardViewController>();
    auto picture = button ? button->wildCardViewRenderer : Ref<SceneObject>();
    if (!picture)
        return;
    card.SetPosition(picture->Position());
    // The ratio of the widths: a picture 60 wide and a card 120 wide give a scale of 0.5. The
    // lower limit of 1 prevents a division by zero if the card has no width.
    card.SetLocalScale(picture->WorldRect().Size().x / std::max(1.0f, card.WorldRect().Size().x));
}
}  // namespace

// The player has bought a wildcard, which fits every card. It jumps from the button onto the waste pile.
static Routine ShowBoughtWildcard(BuyWildcardAction& move, LevelViewController& level) {
    auto& stock = *level.stockViewController;
    auto view = TableViewFactory::CreateCard(level, *move.BoughtCard, level.popHolder);
    view->Initialize();
    view->DisableEventTrigger();
    stock.AddWasterCardRenderer(move.BoughtCard->Id, view);

    MoveOntoButton(view->Object(), level);
    view->Object().SetParent(stock.wasteCardHolder);
    view->UpdatePileSiblingIndex();
    Tween::Scale(view->Object(), 1, 0.6f);
    co_await Tween::LocalJump(view->Object(), {}, 100, 1, 0.6f);
    // If an undo came during the jump, the view is gone or already flying back, and must not take
    // touches or shine again.
    if (view && !move.IsUndone) {
        view->EnableEventTrigger();
        view->Object().Get<WildCardViewRenderer>()->StartShiny();
    }
}
MOVE_VIEW(BuyWildcardAction, ShowBoughtWildcard)

// The wildcard flies back to its button and disappears there.
static Routine ShowReturnedWildcard(ReturnWildcardToPool& move, LevelViewController& level) {
    auto view = level.stockViewController->GetWastedCardViewRendererById(move.Step.BoughtCard->Id);
    if (!view)
        co_return;

    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    level.stockViewController->RemoveCardViewById(move.Step.BoughtCard->Id);
    view->DisableEventTrigger();
    // The jump and its scaling may still be running, and would compete with the flight back.
    Tween::KillAll(view->Object());
    view->Object().SetParent(level.popHolder);

    if (auto button = level.FindPart<WildcardViewController>()) {
        auto picture = button->wildCardViewRenderer;
        auto& card = view->Object();
        // The card's world width already includes its current scale, so that scale is a factor
        // here: at scale 0.5, a card 60 wide and a picture 30 wide give 0.5 * 30 / 60 = 0.25.
        float scale = card.LocalScale().x * picture->WorldRect().Size().x / card.WorldRect().Size().x;
        Tween::Scale(card, scale, 0.4f);
        co_await Tween::Move(card, picture->Position(), 0.4f);
    }
    if (view)
        view->Object().Destroy();
}
MOVE_VIEW(ReturnWildcardToPool, ShowReturnedWildcard)
