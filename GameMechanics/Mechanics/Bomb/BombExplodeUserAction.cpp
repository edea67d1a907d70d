#include "GameMechanics/Mechanics/Bomb/BombExplodeUserAction.h"

#include "GameMechanics/SolitaireEngine.h"

// The card explodes: it leaves the table, and three new cards take its place.
void BombExplodeUserAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!BombCard.InTable())
        return;
    OwnerBlockedElements = engine.RemoveElementFromTable(BombCard);

    List<CardSettingsInfo*> records;
    for (auto& record : BombCardEffect.CardsForSpawn)
        records.push_back(&record);
    SpawnedCards = CardUtil::SpawnCards(engine, this, records);
    for (auto& spawned : SpawnedCards)
        spawned.Card->StaysMarked = true;  // copters and similar moves leave the new cards to the player
}

// Other effects on the card may have follow-up moves: a JuiceIngredient, for example, delivers its fruit. The new cards are rotated, so
// they may uncover elements that the old card had covered.
void BombExplodeUserAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!HasUndo())
        return;
    engine.AddAutoActions(BombCard, *this, AutoCompleteActions);
    AddActionsOfUncovered(engine, OwnerBlockedElements);
}

BaseUndoAction* BombExplodeUserAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<BombExplodeUndoAction>(*this); }

void BombExplodeUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    CardUtil::RemoveSpawnedCards(engine, *this, Step.SpawnedCards);
    engine.ReturnElementToTable(Step.BombCard, Step.OwnerBlockedElements);
}
