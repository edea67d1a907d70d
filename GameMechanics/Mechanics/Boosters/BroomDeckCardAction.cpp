#include "GameMechanics/Mechanics/Boosters/BroomDeckCardAction.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/SolitaireEngine.h"

// The broom takes the tapped card and all other cards of its colour that a booster can take. A joker whose condition is a rank has no
// colour, so the broom takes only the joker.
void BroomDeckCardAction::Apply(SolitaireEngine& engine) {
    auto& booster = Booster::Get(BoosterType);
    AllTargets.push_back(&TargetCard);
    if (auto color = TargetCard.AsFilterable()->GetCardColor()) {
        CardFilter sameColor{.FilterType = CardFilterType::Color, .TargetColor = *color};
        for (auto* card : engine.TableController.GetTableCards())
            if (card != &TargetCard && booster.CanBeUsedOn(*card) && card->AsFilterable()->IsMatching(sameColor))
                AllTargets.push_back(card);
    }

    // Mark all cards before the first one leaves the table. Otherwise its follow-up moves could take one of the other cards.
    for (auto* card : AllTargets) {
        card->Marked = true;
        card->IgnoreEffectUpdate = true;  // from now on, its effects no longer react to moves
    }
}

void BroomDeckCardAction::AddFollowUps(SolitaireEngine& engine) {
    float delay = 0.6f;
    for (auto* card : AllTargets) {
        AddRemovalMove(engine, *card, PlaceCardTarget::Outside, delay);
        delay += 0.1f;
    }
}

BaseUndoAction* BroomDeckCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<BroomDeckCardUndoAction>(*this); }

void BroomDeckCardUndoAction::ExecuteLogic(SolitaireEngine&) {
    for (auto* card : static_cast<BroomDeckCardAction&>(OwnerAction).AllTargets) {
        card->Unmark();
        card->IgnoreEffectUpdate = false;
    }
}
