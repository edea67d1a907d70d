#include "GameMechanics/Mechanics/CardDealer/CardDealerEffectAction.h"

#include "GameMechanics/Mechanics/CardDealer/CardDealerEffect.h"
#include "GameMechanics/SolitaireEngine.h"

void CardDealerEffectAction::ExecuteLogic(SolitaireEngine& engine) {
    // A dealer that something else has swept off the table deals nothing.
    if (!Parent || Parent->IsChildAction())
        return;
    _triggered = true;
    CardDealerEffect.Deactivate();
    List<CardSettingsInfo*> records;
    for (auto& record : CardDealerEffect.CardSettingsSpawns)
        records.push_back(&record);
    CreatedCards = CardUtil::SpawnCards(engine, this, records);
}

void CardDealerEffectAction::OnFinish() {
    for (auto& created : CreatedCards)
        created.Card->Marked = false;
}

BaseUndoAction* CardDealerEffectAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<CardDealerUndoAction>(*this); }

void CardDealerUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    for (auto& created : Step.CreatedCards) {
        engine.RemoveElementFromTable(*created.Card);
        engine.OnCardDeSpawned(*created.Card, *this);
    }
    Step.CardDealerEffect.Reactivate();
}
