#include "GameMechanics/Mechanics/Fan/FanCardAction.h"

#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>
#include <cmath>

bool FanCardAction::IsCardEligible(const Card& card) const {
    return &card != &BaseCard && card.InTable() && card.IsOpen() && !card.Marked && card.CanBeUsedByPropeller();
}

// The fan leaves the table and blows up to three of the nearest open cards away. They leave with follow-up moves.
void FanCardAction::ExecuteLogic(SolitaireEngine& engine) {
    // The fan may have left the table already, because two moves can both find it open.
    if (!BaseCard.InTable())
        return;
    _hasBlown = true;

    struct FanCandidate {
        ::Card* Card;
        float Distance;
    };
    List<FanCandidate, 16> candidates;
    for (auto* card : engine.TableController.GetTableCards()) {
        if (!IsCardEligible(*card))
            continue;
        auto offset = card->GetPosition() - BaseCard.GetPosition();
        candidates.push_back({card, std::sqrt(offset.x * offset.x + offset.y * offset.y + offset.z * offset.z)});
    }
    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.Distance < b.Distance; });

    constexpr size_t MaxFanTargets = 3;
    for (size_t i = 0; i < std::min(MaxFanTargets, candidates.size()); ++i) {
        FanTargets.push_back(candidates[i].Card);
        candidates[i].Card->Marked = true;  // so that no other move takes the card
    }

    BlockingCards = engine.RemoveElementFromTable(BaseCard);  // despite its name, the elements that the fan had covered
    engine.TableController.PauseViewUpdates(BlockingCards);   // don't turn these cards over before the player has seen the fan leave
}

// Adds the moves by which the cards leave the table that the fan blows away.
void FanCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_hasBlown)
        return;
    BaseCardAction::FindAutoCompletedActions(engine);

    for (auto* target : FanTargets) {
        auto& play = engine.Make<PlayRegularCardAction>(*target);
        play.PlaceCardTarget = PlaceCardTarget::Outside;
        play.SetForced(ForceActionSource::Fan);
        play.ForceAction = this;
        play.VisualDelay += VisualDelay + 0.5f;
        play.DelayScroll += 2;  // a tall table scrolls two seconds later, so that the player sees the card leave
        AddAutoCompleteAction(play);
    }

    // What the fan had covered (BlockingCards) may now act by itself, for example another fan. The moves above ask everything on the table
    // for follow-up moves, including these cards. If the fan blows no card away, ask them here.
    if (FanTargets.empty())
        AddActionsOfUncovered(engine, BlockingCards);
}

BaseUndoAction* FanCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<FanCardUndoAction>(*this); }

void FanCardAction::OnViewEnded(SolitaireEngine& engine) { engine.TableController.ResumeViewUpdates(BlockingCards); }

void FanCardUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    engine.ReturnElementToTable(Step.BaseCard, Step.BlockingCards);
    for (auto* target : Step.FanTargets)
        target->Marked = false;
}
