#include "GameMechanics/Mechanics/CardCollector/CardCollectorAction.h"

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/StockAction.h"

bool CardCollectorAction::CanPlay(SolitaireEngine&) const {
    // The collector may have left the table already, because two moves can both find that nothing else is left.
    if (!BaseCard.InTable())
        return false;
    return IsAutoCreated || (BaseCard.IsOpen() && WasteCard && BaseCard.CanPlayOnOtherCard(*WasteCard, true));
}

// The collector takes the top card of the waste pile. When it has enough cards, it releases new ones. If nothing else is left to play, the
// game creates this move by itself (IsAutoCreated). Then the collector releases its cards at once, without taking another one.
void CardCollectorAction::ExecuteLogic(SolitaireEngine& engine) {
    _canPlay = CanPlay(engine);
    if (!_canPlay)
        return;

    if (TakesWasteCard()) {
        Collector.OnHit(*this);
        engine.WastePileController.RemoveCardFromWaste(*WasteCard);
    }
    if (IsAutoCreated || Collector.ShouldSpawnCards())
        Release(engine);
}

// Removes the collector from the table and creates its new cards. Most go into the stock, but copters start from here.
void CardCollectorAction::Release(SolitaireEngine& engine) {
    Triggered = true;
    BlockingCards = engine.RemoveElementFromTable(BaseCard);  // the elements that the collector had covered
    engine.TableController.PauseViewUpdates(BlockingCards);   // the player still sees the collector lie on them

    auto settings = Collector.ToCardSettingsInfo();
    for (int i = 0; i < Collector.Settings().spawnAmount; ++i) {
        auto& card = engine.CreateCard(settings);
        SpawnCards.push_back(&card);
        if (IsTargetStock(card))
            engine.StockController.AddCardToStock(card, /*randomize=*/true);
        else
            card.SetInTable(true);
    }

    DelayScroll += 2;  // a tall table scrolls two seconds later, so that the player sees the cards come out
}

void CardCollectorAction::OnExecutedLogic(SolitaireEngine& engine) {
    if (_canPlay)
        BaseCardAction::OnExecutedLogic(engine);
}

// Adds the moves that follow when the collector has taken a card from the waste pile, or has left the table and released its new cards. The
// new cards are all of one kind, which the level determines: copters start at once, other cards are in the stock now.
void CardCollectorAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_canPlay)
        return;

    BaseCardAction::FindAutoCompletedActions(engine);
    for (auto* action : AutoCompleteActions) {  // cards below the collector act only when the player no longer sees it
        auto* cardAction = action->AsCardAction();
        bool isUncoveredCard = cardAction && BlockingCards.Contains(cardAction->BaseCard.Id);
        if (isUncoveredCard)
            action->VisualDelay += SecondsUntilGone();
    }
    if (TakesWasteCard()) {
        auto* draw = StockAction::AddIfWasteIsEmpty(engine, *this);
        bool hasReleasedCards = Triggered;
        if (draw && hasReleasedCards)
            draw->WaitOnParentViewFinished = true;  // first show how the new cards go into the stock: one of them may be drawn now
    }

    List<BaseUserAction*> copterMoves;  // cards in the stock add no moves
    for (auto* card : SpawnCards)
        engine.AddAutoActions(*card, *this, copterMoves);
    for (size_t i = 0; i < copterMoves.size(); ++i) {
        copterMoves[i]->VisualDelay += 0.3f * static_cast<float>(i);
        AddAutoCompleteAction(*copterMoves[i]);
    }
}

// Returns how long the collector stays visible: it takes its last card, and then releases the new cards one after the other.
float CardCollectorAction::SecondsUntilGone() const {
    return (TakesWasteCard() ? 0.6f : 0) + 0.35f + 0.2f * static_cast<float>(SpawnCards.size());
}

void CardCollectorAction::OnViewEnded(SolitaireEngine& engine) {
    if (!IsUndone)
        engine.TableController.ResumeViewUpdates(BlockingCards);
}

BaseUndoAction* CardCollectorAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<CardCollectorUndoAction>(*this); }

// Removes the released cards, and puts the card that the collector had taken back onto the waste pile.
void CardCollectorUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    for (auto* card : Step.SpawnCards)
        engine.StockController.DeleteCardFromStock(*card, engine.OnlyLogic);
    bool hadLeftTable = Step.Triggered;
    if (hadLeftTable) {
        engine.ReturnElementToTable(Step.BaseCard, Step.BlockingCards);
        engine.TableController.ResumeViewUpdates(Step.BlockingCards);  // paused when the collector left these cards
    }

    if (!Step.TakesWasteCard())
        return;
    Step.Collector.OnUndo(*this);  // restores how many cards it has taken
    engine.WastePileController.AddCardToWaste(*Step.WasteCard);
}
