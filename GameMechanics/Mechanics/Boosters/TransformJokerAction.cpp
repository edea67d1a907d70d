#include "GameMechanics/Mechanics/Boosters/TransformJokerAction.h"

#include "GameMechanics/SolitaireEngine.h"

// Replaces the card by a double joker at the same place. The joker takes over the card's effects, and covers the same cards below.
void TransformJokerAction::Apply(SolitaireEngine& engine) {
    TargetCard.Marked = true;  // so that no copter or other move chooses this card as its target any more

    auto settings = CardSettingsInfo::CreateDefaultSettings(CardType::DoubleJoker);
    settings.position = TargetCard.SettingsInfo.position;
    settings.rotation = TargetCard.SettingsInfo.rotation;
    auto& joker = engine.CreateCard(settings);
    joker.CardIndex = TargetCard.CardIndex;
    joker.Replaces = &TargetCard;
    engine.TableController.AddElement(joker);  // makes it known to the table, but it covers no cards yet

    OldEffects = TargetCard.GetEffects();
    TargetCard.MoveEffects(joker);

    // Collect the elements to notify before the card leaves. A Dough without cards doesn't count as on the table, but if this is its only
    // card, it must also be notified of the joker.
    NotifiedElements = engine.TableController.GetTableElements();
    engine.OnCardDeSpawned(TargetCard, *this, NotifiedElements);
    BlockingIds = engine.RemoveElementFromTable(TargetCard);
    engine.ReturnElementToTable(joker, BlockingIds);  // the joker now covers what the card had covered
    engine.OnCardSpawned(joker, *this, NotifiedElements);
    TransformCard = &joker;
}

BaseUndoAction* TransformJokerAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<TransformCardUndoAction>(*this); }

// Puts the old card back to the place of the joker, with its effects.
void TransformCardUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    auto& step = static_cast<TransformJokerAction&>(OwnerAction);
    auto& card = step.TargetCard;
    auto& joker = *step.TransformCard;

    engine.OnCardDeSpawned(joker, *this, step.NotifiedElements);
    engine.RemoveElementFromTable(joker);

    card.RestoreEffects(joker, step.OldEffects);
    card.Unmark();  // copters and other moves can choose it again
    engine.ReturnElementToTable(card, step.BlockingIds);
    engine.OnCardSpawned(card, *this, step.NotifiedElements);
}
