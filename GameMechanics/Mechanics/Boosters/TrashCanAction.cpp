#include "GameMechanics/Mechanics/Boosters/TrashCanAction.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

void TrashCanAction::Apply(SolitaireEngine&) {
    TargetCard.Marked = true;
    TargetCard.IgnoreEffectUpdate = true;
}

void TrashCanAction::AddFollowUps(SolitaireEngine& engine) { AddRemovalMove(engine, TargetCard, PlaceCardTarget::SpecificTarget, 0.3f); }

bool TrashCanAction::IsAnimating(const TableElement& element) const {
    return std::any_of(Executed.begin(), Executed.end(), [&](auto* step) { return step != this && step->IsAnimating(element); });
}

BaseUndoAction* TrashCanAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<TrashCanUndoAction>(*this); }

void TrashCanUndoAction::ExecuteLogic(SolitaireEngine&) {
    OwnerAction.TargetCard.Unmark();
    OwnerAction.TargetCard.IgnoreEffectUpdate = false;
}
