#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"

#include "GameMechanics/SolitaireEngine.h"

void BuyWildcardAction::ExecuteLogic(SolitaireEngine& engine) {
    BoughtCard = &engine.CreateCard(CardType::Wildcard);
    engine.WastePileController.AddCardToWaste(*BoughtCard);
}

void BuyWildcardAction::OnExecutedLogic(SolitaireEngine& engine) { engine.OnBuyWildcard(*this); }

BaseUndoAction* BuyWildcardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<ReturnWildcardToPool>(*this); }

void ReturnWildcardToPool::ExecuteLogic(SolitaireEngine& engine) {
    engine.WastePileController.RemoveCardFromWaste(*Step.BoughtCard);
    if (Step.BuyType == WildcardBuyType::Free)
        ++engine.WildcardLogicController.FreeAmount;
    engine.Surroundings.ReturnWildcard(Step.BuyType, Step.Price);
}

// No rule of the level counts a purchase, so none hears of its undo.
void ReturnWildcardToPool::OnFollowUpsExecuted(SolitaireEngine& engine) { engine.OnElementsUndoAction(*this); }
