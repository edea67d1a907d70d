#include "GameMechanics/Mechanics/CardDealer/CardDealerEffectAction.h"

#include "GameMechanics/Mechanics/CardDealer/CardDealerEffect.h"
#include "GameMechanics/Mechanics/Propeller/PropellerCardAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/SolitaireEngine.h"

// Returns whether the move is that of a copter: it takes a card, or starts from one.
static bool IsByCopter(const BaseUserAction& move) {
    if (dynamic_cast<const PropellerCardAction*>(&move))
        return true;
    auto* play = dynamic_cast<const PlayRegularCardAction*>(&move);
    return play && play->ForceAction && play->ForceAction->TakesCardsLater();
}

// The player has played the card of a dealer, shown as a toaster. So new cards come onto the table.
void CardDealerEffectAction::ExecuteLogic(SolitaireEngine& engine) {
    // Parent is the move that has taken the dealer's card. The dealer only deals if this was a move of the player or of a copter, not for
    // example that of a fan.
    if (!Parent || (Parent->IsChildAction() && !IsByCopter(*Parent)))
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
    CardUtil::RemoveSpawnedCards(engine, *this, Step.CreatedCards);
    Step.CardDealerEffect.Reactivate();
}
