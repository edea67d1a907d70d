#include "GameMechanics/Mechanics/CardCollector/CardCollectorAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/CardCollector/CardCollectorViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// The collector releases its cards, one after the other, and then disappears.
static Routine ShowRelease(CardCollectorAction& move, LevelViewController& level, Ref<CardCollectorViewRenderer> view) {
    auto& table = *level.levelTableViewController;
    auto& stock = *level.stockViewController;
    AudioManager::Instance().PlaySfx("Level/card_collector_spawn");
    view->OnHide();

    // Cards that don't go into the stock are copters.
    auto start = view->cardGroupHolder->Position();
    for (auto* card : move.SpawnCards) {
        if (CardCollectorAction::IsTargetStock(*card))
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
            lastFlight = stock.AddNewCardToStock(*card, start, {.HasScaling = false, .ShowFaceUpInstant = !card->AsRanked()});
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
    move.OnViewEnded(level.SolitaireEngine());  // reveals the cards below the collector, which had to wait until now
    co_await table.RevealOpenCards();
    co_await lastFlight;
}

static Routine ShowCollecting(CardCollectorAction& move, LevelViewController& level) {
    auto view = level.FindView<CardCollectorViewRenderer>(move.BaseCard);
    if (!view)
        co_return;
    if (!move.Success()) {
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

    if (move.Triggered)
        co_await ShowRelease(move, level, view);
    co_await throwingOff;
    if (collectedCard && !move.IsUndone)
        collectedCard->Object().SetActive(false);
}
MOVE_VIEW(CardCollectorAction, ShowCollecting)

static Routine ShowCollectingReturn(CardCollectorUndoAction& move, LevelViewController& level) {
    auto& step = move.Step;
    auto view = level.FindView<CardCollectorViewRenderer>(step.BaseCard);
    if (!view)
        co_return;

    auto collectorPosition = view->Object().Position();
    if (step.Triggered) {
        view->OnShow();
        level.levelTableViewController->TurnCardsFaceDown(step.BlockingCards);
        for (auto* card : step.SpawnCards) {
            if (CardCollectorAction::IsTargetStock(*card))
                level.stockViewController->RemoveCardFromStock(*card, collectorPosition);
            else if (auto copter = level.GetCardViewRenderer(card->Id))
                copter->Object().SetActive(false);
        }
    }

    auto collectedCard = step.IsAutoCreated ? Ref<CardViewRenderer>() : level.GetCardViewRenderer(step.WasteCard->Id);
    if (collectedCard)
        co_await CardAnimations::FlyBackToTable(*collectedCard, collectorPosition, level.stockViewController->wasteCardHolder);
    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    view->UpdateLabels();
    if (collectedCard)
        CardAnimations::MoveToWaste(*collectedCard);
    level.levelTableViewController->UpdateSiblingIndexesOnReturn();
}
MOVE_VIEW(CardCollectorUndoAction, ShowCollectingReturn)
