#include "GameMechanics/Mechanics/Dough/DoughAction.h"

#include "GameMechanics/Mechanics/RegularCard/ReturnCardToTable.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/Mechanics/Dough/Dough.h"
#include "GameMechanics/UserActions/BaseCardAction.h"

void DoughAction::ExecuteLogic(SolitaireEngine& engine) {
    CurrentCounter = MyDough.Counter;
    CurrentRetreat = MyDough.RetreatSize;
    if (!MyDough.InTable())
        return;
    Updated = true;
    MyDough.OnPlay();
    auto* parent = Parent ? Parent->AsCardAction() : nullptr;
    auto* played = parent && parent->Success() ? &parent->BaseCard : nullptr;
    for (auto* card : MyDough.MyCards) {
        if (!card->InTable() || card == played)
            continue;
        ShuffleInfos.push_back({card, card->SettingsInfo.BlockedBy, card->GetPosition()});
        card->SettingsInfo.position = MyDough.CalculateCardPosition(*card);
        card->IgnoreViewUpdates = true;
        card->InvalidateRotatedRect();
        card->SettingsInfo.BlockedBy.clear();
    }
    // From the top down: each covers whatever of those below it touches.
    for (size_t i = ShuffleInfos.size(); i-- > 0;) {
        auto& card = *ShuffleInfos[i].MyCard;
        List<int32_t> covered;
        for (size_t below = i; below-- > 0;)
            if (card.GetRotatedRect().Intersects(ShuffleInfos[below].MyCard->GetRotatedRect()))
                covered.push_back(ShuffleInfos[below].MyCard->Id);
        engine.ReturnElementToTable(card, covered);
    }
    if (Parent && Parent->HasSpawningCards)
        VisualDelay += 1;
}

BaseUndoAction* DoughAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<DoughUndoCardAction>(*this); }

bool DoughAction::IsShowing(const TableElement& element) const { return &element == &MyDough; }

void DoughAction::OnViewEnded(SolitaireEngine&) {
    for (auto& info : ShuffleInfos)
        info.MyCard->IgnoreViewUpdates = false;
}

namespace {
const ReturnCardToTable* ReturnedBy(const BaseUserAction* parent) { return dynamic_cast<const ReturnCardToTable*>(parent); }
}  // namespace

bool DoughUndoCardAction::ExecuteUndoBeforeParent() const {
    if (auto* returned = ReturnedBy(Parent))
        for (auto& info : Step.ShuffleInfos)
            if (returned->BlockingCards.Contains(info.MyCard->Id))
                return true;
    return false;
}

void DoughUndoCardAction::ExecuteLogic(SolitaireEngine&) {
    Step.MyDough.Counter = Step.CurrentCounter;
    Step.MyDough.RetreatSize = Step.CurrentRetreat;
    auto* returned = ReturnedBy(Parent);
    for (auto& info : Step.ShuffleInfos) {
        if (returned && &returned->OriginalCard == info.MyCard)
            continue;
        info.MyCard->SettingsInfo.BlockedBy = info.BlockedBy;
        info.MyCard->SettingsInfo.position = info.NewPosition;
        info.MyCard->InvalidateRotatedRect();
    }
}
