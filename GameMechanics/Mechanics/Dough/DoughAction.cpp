#include "GameMechanics/Mechanics/Dough/DoughAction.h"

#include "GameMechanics/Mechanics/Dough/Dough.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/Restacking.h"

DoughAction::DoughAction(Dough& dough) : StepAction(dough), MyDough(dough) {}

// With every move of the player, the dough shrinks a little and pulls its cards together. So some cards cover others that they didn't cover
// before. After some steps it returns to its full size.
void DoughAction::Step(SolitaireEngine&) {
    // Here and in ShuffleInfos, remember the state before the step for an undo.
    CurrentCounter = MyDough.Counter;
    CurrentRetreat = MyDough.RetreatSize;  // how far the dough has shrunk
    MyDough.OnPlay();

    auto* playedCard = Restacking::FindPlayedCard(Parent);  // may still be in the table, but is about to leave it
    for (auto* card : MyDough.MyCards) {
        if (!card->InTable() || card == playedCard)
            continue;
        ShuffleInfos.push_back({card, card->SettingsInfo.BlockedBy, card->GetPosition()});
        card->SettingsInfo.position = MyDough.CalculateCardPosition(*card);
        card->IgnoreViewUpdates = true;  // until an animation has moved the card
        card->InvalidateRotatedRect();
        card->SettingsInfo.BlockedBy.clear();  // only other cards of the dough cover it: RecalculateCovers() finds them again
    }
    Restacking::RecalculateCovers(
        ShuffleInfos, [](auto& above, auto& below) { return above.MyCard->GetRotatedRect().Intersects(below.MyCard->GetRotatedRect()); });

    if (Parent && Parent->HasSpawningCards)
        VisualDelay += 1;  // new cards are shown first, for example those of a toaster
}

void DoughAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    constexpr float SecondsUntilItHasShrunk = 0.8f;
    AddActionsOfUncovered(engine, Restacking::FindUncoveredSelfActingCards(ShuffleInfos), SecondsUntilItHasShrunk);
}

BaseUndoAction* DoughAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<DoughUndoCardAction>(*this); }

bool DoughAction::IsAnimating(const TableElement& element) const { return &element == &MyDough; }

void DoughAction::OnViewEnded(SolitaireEngine&) {
    for (auto& info : ShuffleInfos)
        info.MyCard->IgnoreViewUpdates = false;
}

bool DoughUndoCardAction::ExecuteUndoBeforeParent() const { return Restacking::ReturnsCoveringCard(Step.ShuffleInfos, Parent); }

// Gives the dough its old size back, and moves its cards to where they were. Despite its name, NewPosition is the position before the move.
void DoughUndoCardAction::ExecuteLogic(SolitaireEngine&) {
    Step.MyDough.Counter = Step.CurrentCounter;
    Step.MyDough.RetreatSize = Step.CurrentRetreat;

    for (auto& info : Step.ShuffleInfos) {
        info.MyCard->SettingsInfo.BlockedBy = info.BlockedBy;
        info.MyCard->SettingsInfo.position = info.NewPosition;
        info.MyCard->InvalidateRotatedRect();
    }
}
