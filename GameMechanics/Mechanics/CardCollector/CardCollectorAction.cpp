#include "GameMechanics/Mechanics/CardCollector/CardCollectorAction.h"

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/StockAction.h"

bool CardCollectorAction::CanPlay(SolitaireEngine&) const {
    // The collector may have left the table already, because two moves can both find that nothing else is left.
    if (!BaseCard.InTable())
        return false;
    return IsAutoCreated || (BaseCard.IsOpen() && WasteCard && BaseCard.CanPlayOnOtherCard(*WasteCard, true));
}

void CardCollectorAction::ExecuteLogic(SolitaireEngine& engine) {
    _canPlay = CanPlay(engine);
    if (!_canPlay)
        return;

    if (!IsAutoCreated) {
        Collector.OnHit(*this);
        engine.WastePileController.RemoveCardFromWaste(*WasteCard);
    }
    if (IsAutoCreated || Collector.ShouldSpawnCards())
        Release(engine);
}

void CardCollectorAction::Release(SolitaireEngine& engine) {
    Triggered = true;
    BlockingCards = engine.RemoveElementFromTable(BaseCard);
    engine.TableController.PauseViewUpdates(BlockingCards);

    auto settings = Collector.ToCardSettingsInfo();
    for (int i = 0; i < Collector.Settings().spawnAmount; ++i) {
        auto& card = engine.CreateCard(settings);
        SpawnCards.push_back(&card);
        if (IsTargetStock(card))
            engine.StockController.AddCardToStock(card, /*randomize=*/true);
        else
            card.SetInTable(true);
    }

    DelayScroll += 2;
}

void CardCollectorAction::OnExecutedLogic(SolitaireEngine& engine) {
    if (_canPlay)
        BaseCardAction::OnExecutedLogic(engine);
}

void CardCollectorAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_canPlay)
        return;

    BaseCardAction::FindAutoCompletedActions(engine);
    for (auto* action : AutoCompleteActions) {
        auto* cardAction = action->AsCardAction();
        bool isUncoveredCard = cardAction && BlockingCards.Contains(cardAction->BaseCard.Id);
        if (isUncoveredCard)
            action->VisualDelay += SecondsUntilGone();
    }
    if (!IsAutoCreated)
        if (auto* draw = StockAction::AddIfWasteIsEmpty(engine, *this))
            draw->WaitOnParentViewFinished = Triggered;

    List<BaseUserAction*> copterMoves;
    for (auto* card : SpawnCards)
        engine.AddAutoActions(*card, *this, copterMoves);
    for (size_t i = 0; i < copterMoves.size(); ++i) {
        copterMoves[i]->VisualDelay += 0.3f * static_cast<float>(i);
        AddAutoCompleteAction(*copterMoves[i]);
    }
}

// Returns how long the collector stays visible: it takes its last card, and then releases the new cards one after the other.
float CardCollectorAction::SecondsUntilGone() const {
    return (IsAutoCreated ? 0 : 0.6f) + 0.35f + 0.2f * static_cast<float>(SpawnCards.size());
}

void CardCollectorAction::OnViewEnded(SolitaireEngine& engine) {
    if (!IsUndone)
        engine.TableController.ResumeViewUpdates(BlockingCards);
}

BaseUndoAction* CardCollectorAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<CardCollectorUndoAction>(*this); }

void CardCollectorUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    for (auto* card : Step.SpawnCards)
        engine.StockController.DeleteCardFromStock(*card, engine.OnlyLogic);
    if (Step.Triggered)
        engine.ReturnElementToTable(Step.BaseCard, Step.BlockingCards);
    engine.TableController.ResumeViewUpdates(Step.BlockingCards);

    if (Step.IsAutoCreated)
        return;
    Step.Collector.OnUndo(*this);
    engine.WastePileController.AddCardToWaste(*Step.WasteCard);
}
