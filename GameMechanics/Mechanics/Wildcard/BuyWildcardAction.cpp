/*
 * Puts a wildcard onto the waste pile and can take it back. The undo reads the card, the kind of
 * purchase and the price from the purchase itself, so the purchase must have run first and must
 * outlive its undo.
 */
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"

#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/SolitaireEngine.h"

// The amount is 1 for a purchase and -1 for its undo, so both entries add up to 0.
static void LogCurrency(SolitaireEngine& engine, const BuyWildcardAction& purchase, int32_t amount) {
    auto payment = purchase.BuyType == WildcardBuyType::Buy ? LevelPayment::Coins : LevelPayment::Owned;
    engine.Rule<LevelStatsController>().LogCurrency(RewardType::Wildcard, amount, payment);
}

void BuyWildcardAction::ExecuteLogic(SolitaireEngine& engine) {
    LogCurrency(engine, *this, 1);
    // HasUndo() tests this pointer, so the purchase can be undone only once the card exists.
    BoughtCard = &engine.CreateCard(CardType::Wildcard);
    engine.WastePileController.AddCardToWaste(*BoughtCard);
}

void BuyWildcardAction::OnExecutedLogic(SolitaireEngine& engine) { engine.OnBuyWildcard(*this); }

BaseUndoAction* BuyWildcardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<ReturnWildcardToPool>(*this); }

void ReturnWildcardToPool::ExecuteLogic(SolitaireEngine& engine) {
    engine.WastePileController.RemoveCardFromWaste(*Step.BoughtCard);
    // Only a free wildcard raises this counter; ReturnWildcard() is called for every kind of
    // purchase.
    if (Step.BuyType == WildcardBuyType::Free)
        ++engine.WildcardLogicController.FreeAmount;
    engine.Context.ReturnWildcard(Step.BuyType, Step.Price);
    LogCurrency(engine, Step, -1);
}

// Notifies only the elements, because the level rules weren't notified of the purchase, either.
void ReturnWildcardToPool::NotifyOfUndo(SolitaireEngine& engine) { engine.OnElementsUndoAction(*this); }
