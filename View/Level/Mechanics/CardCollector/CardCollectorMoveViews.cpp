#include "GameMechanics/Mechanics/CardCollector/CardCollectorAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/CardCollector/CardCollectorViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// The collector, a pocket on the table, has taken enough cards. It releases its reward, one card after the other, and then disappears. Most
// of these cards fly into the stock, but copters take off from the pocket.
static Routine ShowRelease(CardCollectorAction& move, LevelViewController& level, Ref<CardCollectorViewRenderer> view) {
    auto& table = *level.levelTableViewController;
    auto& stock = *level.stockViewController;
    AudioManager::Instance().PlaySfx("Level/card_collector_spawn");
    view->OnHide();

    auto start = view->cardGroupHolder->Position();
    for (auto* card : move.SpawnCards) {
        bool isCopter = !CardCollectorAction::IsTargetStock(*card);
        if (!isCopter)
            continue;
        auto copter = table.CreateTableViewRenderer(*card);
        if (!copter)
            continue;
        copter->Initialize();
        copter->Object().SetPosition(start);
        copter->TurnFaceUpInstant();
    }
    co_await Seconds(0.1);

    Tween lastFlight;
    int remainingCards = static_cast<int>(move.SpawnCards.size());
    for (auto* card : move.SpawnCards) {
        if (move.IsUndone || !view)
            co_return;
        --remainingCards;
        view->UpdateSpawnLabel(remainingCards);
        if (CardCollectorAction::IsTargetStock(*card)) {
            // Special cards without a rank, such as jokers, have looked out of the pocket face up, so they start face up.
            bool startsFaceUp = !card->AsRanked();
            lastFlight = stock.AddNewCardToStock(*card, start, {.HasScaling = false, .ShowFaceUpInstant = startsFaceUp});
            // Turn the special cards face down now, except a DoubleJoker, which stays face up in the stock. This changes nothing for cards
            // with a rank, which already lie face down.
            if (card->CardType() != CardType::DoubleJoker)
                stock.GetStockCardViewRendererById(card->Id)->TurnFaceDown(0.25f, 0.4f);
        }
        co_await Seconds(0.2);
    }
    if (move.IsUndone || !view)
        co_return;

    co_await Tween::Scale(view->Object(), 0, 0.25f).Ease(Ease::InBack);
    if (view && !move.IsUndone)
        view->Object().SetActive(false);

    // The cards below the collector had to wait until now. OnViewEnded() lets them turn face up, but does nothing if the move was undone.
    move.OnViewEnded(level.SolitaireEngine());
    co_await table.RevealOpenCards();
    co_await lastFlight;
}

// The player taps a collector, a pocket that takes the top card of the waste if the card fits. With its last card, it releases its reward.
// If nothing else is left to play, the game creates this move itself, and the collector releases its reward without taking a card.
static Routine ShowCollecting(CardCollectorAction& move, LevelViewController& level) {
    auto view = level.FindView<CardCollectorViewRenderer>(move.BaseCard);
    if (!view)
        co_return;
    if (!move.Success()) {  // the card doesn't fit
        view->Refuse();
        co_return;
    }

    auto collectedCard = move.IsAutoCreated ? Ref<CardViewRenderer>() : level.GetCardViewRenderer(move.WasteCard->Id);
    Tween throwingOff;
    if (collectedCard) {
        AudioManager::Instance().PlaySfx("Level/freeze_card_start");
        co_await CardAnimations::ThrowAt(*collectedCard, view->Object().Position());
        if (move.IsUndone)
            co_return;
        AudioManager::Instance().PlaySfx("Level/ice_remove");
        view->UpdateLabels();
        view->OnHit();
        throwingOff = CardAnimations::ThrowOff(*collectedCard, level.popHolder);
    }

    bool isFull = move.Triggered;
    if (isFull)
        co_await ShowRelease(move, level, view);
    co_await throwingOff;
    if (collectedCard && !move.IsUndone)
        collectedCard->Object().SetActive(false);
}
MOVE_VIEW(CardCollectorAction, ShowCollecting)

// An undo returns a card to the waste that a collector, a pocket on the table, had taken from there. The card first flies back to the
// collector, and then to the waste. If the collector had released its reward, new cards for the stock, it takes them back.
static Routine ShowCollectingReturn(CardCollectorUndoAction& move, LevelViewController& level) {
    auto& step = move.Step;
    auto view = level.FindView<CardCollectorViewRenderer>(step.BaseCard);
    if (!view)
        co_return;

    auto collectorPosition = view->Object().Position();
    bool hadReleasedReward = step.Triggered;
    if (hadReleasedReward) {
        view->OnShow();
        auto& cardsBelow = step.BlockingCards;
        level.levelTableViewController->TurnCardsFaceDown(cardsBelow);
        for (auto* card : step.SpawnCards) {
            if (CardCollectorAction::IsTargetStock(*card))
                level.stockViewController->RemoveCardFromStock(*card, collectorPosition);
            else if (auto copter = level.GetCardViewRenderer(card->Id))  // only copters don't go into the stock
                copter->Object().SetActive(false);
        }
    }

    bool hadTakenCard = !step.IsAutoCreated;  // false if the collector released its reward because nothing else was left to play
    auto collectedCard = hadTakenCard ? level.GetCardViewRenderer(step.WasteCard->Id) : Ref<CardViewRenderer>();
    if (collectedCard)
        co_await CardAnimations::FlyBackToTable(*collectedCard, collectorPosition, level.stockViewController->wasteCardHolder);
    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    view->UpdateLabels();
    if (collectedCard)
        CardAnimations::MoveToWaste(*collectedCard);
    level.levelTableViewController->UpdateSiblingIndexesOnReturn();
}
MOVE_VIEW(CardCollectorUndoAction, ShowCollectingReturn)
