#include "View/Level/Moves/DeliveryFlight.h"

#include "GameMechanics/UserActions/DeliveryAction.h"
#include "View/Level/Effects/BaseCardEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

// A card with an item on it, for example a fruit, has left the table. Now the item flies to the element that collects such items. Takes the
// view of the item off the card for that. The card gets a new one, in case an undo brings the item back.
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

// The item has reached the element that collects it. If it was the last one, this element disappears and uncovers the cards below it.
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

    // The uncovered cards had to wait until the player has seen the element disappear. There are none if the element still needs items.
    auto& uncoveredCards = _move.BlockingCards;
    for (int32_t id : uncoveredCards)
        _level.SolitaireEngine().TableController.GetElement(id).IgnoreViewUpdates = false;
    co_await _level.levelTableViewController->RevealOpenCards();
}

static Routine ShowDeliveryReturn(DeliveryUndoAction& move, LevelViewController& level) {
    level.levelTableViewController->TurnCardsFaceDown(move.BlockingCards);
    co_return;
}
MOVE_VIEW(DeliveryUndoAction, ShowDeliveryReturn)
