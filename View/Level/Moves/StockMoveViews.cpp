#include "GameMechanics/UserActions/ReturnCardToStock.h"
#include "GameMechanics/UserActions/StockAction.h"

#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

// The player has drawn a card: it flies from the row of the stock to the waste pile. If it is still on its way into the row, this waits for
// it. Meanwhile the player may have undone the draw, or already used the card.
static Routine ShowDraw(StockAction& move, LevelViewController& level) {
    auto* card = move.WasteCardResult.BaseCard;
    if (!card)
        co_return;

    auto& stock = *level.stockViewController;
    auto view = stock.GetStockCardViewRendererById(card->Id);
    for (int retry = 0; !view && retry < 40; ++retry) {
        co_await Seconds(0.1);
        view = stock.GetStockCardViewRendererById(card->Id);
    }
    if (!view) {
        LogError("Stock Card View Renderer can not be found");
        co_return;
    }

    co_await Until([view] { return !view || !view->FlyingToStock; });
    if (move.IsUndone)
        co_return;  // the card stays in the row
    stock.AddWasterCardRenderer(card->Id, view);
    if (!level.SolitaireEngine().WastePileController.IsInWaste(*card))
        co_return;  // already used up: the move that has used the card shows that

    // An empty slot takes the card's place in the row, and then shrinks, so that the other cards move up. If an undo was just returning
    // this card to the row, it has no place there yet, and the slot has no width.
    bool isInRow = view->Object().Parent() == stock.cardList->Object();
    auto slot = isInRow ? stock.AddSlot(view->Object().SiblingIndex(), view->Object().Size().x) : stock.AddSlot(INT32_MAX, 0);

    view->TriggerDataRefresh();
    view->MoveCardFromStockToWaste(stock.wasteCardHolder);
    view->UpdatePileSiblingIndex();  // other cards may already lie on it
    AudioManager::Instance().PlaySfx("Level/next_card");
    stock.UpdateCount();
    if (!move.MissedCards.empty())  // cards of the table that the player could have played instead: they shake
        level.AnimateMissingCards(move.MissedCards);

    co_await stock.ResizeSlot(slot, 0, 0.5f);
    stock.RemoveSlot(slot);
}
MOVE_VIEW(StockAction, ShowDraw)

static Routine ShowDrawReturn(ReturnCardToStock& move, LevelViewController& level) {
    co_await level.stockViewController->MoveCardToStockFlow(move.WastedCard);
}
MOVE_VIEW(ReturnCardToStock, ShowDrawReturn)
