#include "GameMechanics/UserActions/ReturnCardToStock.h"

#include "GameMechanics/SolitaireEngine.h"

void ReturnCardToStock::ExecuteLogic(SolitaireEngine& engine) {
    engine.WastePileController.RemoveCardFromWaste(WastedCard);
    engine.StockController.AddCardToStock(WastedCard, false);
    // On screen the player has seen the rank, so the card keeps it.
    if (auto* ranked = WastedCard.AsRanked(); ranked && IsRankDealt && engine.OnlyLogic && !WastedCard.Marked) {
        engine.StockController.AddSuitToPool(ranked->RankInfo);
        ranked->SetRank(CardRankInfo::None());
    }
}

// Also tells of the undo if it is a follow-up, because the elements are told of such a draw, too.
void ReturnCardToStock::Tell(SolitaireEngine& engine) { engine.OnBaseUndoAction(*this); }
