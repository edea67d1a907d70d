#include "GameMechanics/Mechanics/Dough/DoughAction.h"

#include "GameMechanics/Mechanics/Dough/Dough.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/Restacking.h"

DoughAction::DoughAction(Dough& dough) : StepAction(dough), MyDough(dough) {}

void DoughAction::Step(SolitaireEngine&) {
    CurrentCounter = MyDough.Counter;
    CurrentRetreat = MyDough.RetreatSize;
    MyDough.OnPlay();

    auto* playedCard = Restacking::FindPlayedCard(Parent);
    for (auto* card : MyDough.MyCards) {
        if (!card->InTable() || card == playedCard)
            continue;
        ShuffleInfos.push_back({card, card->SettingsInfo.BlockedBy, card->GetPosition()});
        card->SettingsInfo.position = MyDough.CalculateCardPosition(*card);
        card->IgnoreViewUpdates = true;
        card->InvalidateRotatedRect();
        card->SettingsInfo.BlockedBy.clear();
    }
    Restacking::RecalculateCovers(
        ShuffleInfos, [](auto& above, auto& below) { return above.MyCard->GetRotatedRect().Intersects(below.MyCard->GetRotatedRect()); });

    if (Parent && Parent->HasSpawningCards)
        VisualDelay += 1;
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

void DoughUndoCardAction::ExecuteLogic(SolitaireEngine&) {
    Step.MyDough.Counter = Step.CurrentCounter;
    Step.MyDough.RetreatSize = Step.CurrentRetreat;

    auto* returned = dynamic_cast<ReturnCardToTable*>(Parent);
    for (auto& info : Step.ShuffleInfos) {
        if (returned && &returned->OriginalCard == info.MyCard)
            continue;
        info.MyCard->SettingsInfo.BlockedBy = info.BlockedBy;
        info.MyCard->SettingsInfo.position = info.NewPosition;
        info.MyCard->InvalidateRotatedRect();
    }
}
