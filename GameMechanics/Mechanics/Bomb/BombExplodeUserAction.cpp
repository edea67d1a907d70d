#include "GameMechanics/Mechanics/Bomb/BombExplodeUserAction.h"

#include "GameMechanics/SolitaireEngine.h"

void BombExplodeUserAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!BombCard.InTable())
        return;
    OwnerBlockedElements = engine.RemoveElementFromTable(BombCard);
    List<CardSettingsInfo*> records;
    for (auto& record : BombCardEffect.CardsForSpawn)
        records.push_back(&record);
    SpawnedCards = CardUtil::SpawnCards(engine, this, records);
}

// The new cards lie askew and may leave free what the bomb had covered.
void BombExplodeUserAction::FindAutoCompletedActions(SolitaireEngine& engine) { AddActionsOfUncovered(engine, OwnerBlockedElements); }

BaseUndoAction* BombExplodeUserAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<BombExplodeUndoAction>(*this); }

void BombExplodeUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    CardUtil::TakeBackCards(engine, *this, Step.SpawnedCards);
    engine.ReturnElementToTable(Step.BombCard, Step.OwnerBlockedElements);
}
