#include "View/Level/Moves/DeliveryFlight.h"

#include "GameMechanics/UserActions/DeliveryAction.h"
#include "View/Level/Effects/BaseCardEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

// Takes the view of the effect off the card, and lets this view fly. The card gets a new one, in case an undo brings the effect back.
DeliveryFlight::DeliveryFlight(DeliveryAction& move, LevelViewController& level) : _move(move), _level(level) {
    if (!move.Target)
        return;
    auto& effect = move.IngredientCardEffect;
    auto card = level.GetCardViewRenderer(effect.MyCard->Id);
    auto view = card ? card->GetEffectView(effect.EffectType()) : Ref<BaseCardEffectView>();
    Target = level.FindView<CollectingViewRenderer>(*move.Target);
    if (!view || !Target)
        return;

    card->RemoveEffectSilently(effect.EffectType());
    card->AddEffect(effect);
    Item = view->Object();
    Item->SetParent(level.popHolder);
    Item->SetActive(true);
}

Routine DeliveryFlight::Arrive() {
    if (_move.IsUndone) {
        Item->Destroy();
        co_return;
    }

    Target->OnFill();
    auto shrinking = Tween::Scale(Item, 0, 0.2f).OnComplete({*Item, [item = Item] { item->Destroy(); }});
    if (_move.HasFilledTarget)
        co_await Target->OnFull();
    co_await shrinking;
    if (_move.IsUndone)
        co_return;

    for (int32_t id : _move.BlockingCards)
        _level.SolitaireEngine().TableController.GetElement(id).IgnoreViewUpdates = false;
    co_await _level.levelTableViewController->RevealOpenCards();
}

static Routine ShowDeliveryReturn(DeliveryUndoAction& move, LevelViewController& level) {
    level.levelTableViewController->TurnCardsFaceDown(move.BlockingCards);
    co_return;
}
MOVE_VIEW(DeliveryUndoAction, ShowDeliveryReturn)
