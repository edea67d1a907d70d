#include "GameMechanics/Mechanics/ExtraCards/ExtraCardAction.h"

#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/SolitaireEngine.h"

// Opens a bundle of extra cards: the bundle leaves the table, and new cards go into the stock.
void ExtraCardAction::ExecuteLogic(SolitaireEngine& engine) {
    // The bundle may have left the table already, because two moves can both find it open.
    if (!BaseCard.InTable())
        return;
    _isOpened = true;
    BlockingCards = engine.RemoveElementFromTable(BaseCard);  // the elements that lay below the bundle

    auto& settings = BaseCard.SettingsInfo;
    if (settings.ExtraCardType == CardType::Regular) {
        StockCards = engine.StockController.GenerateCardsToStock(settings.Parameter, CardsSource::ExtraCardsEffect, /*randomize=*/true,
                                                                 /*addOnEnd=*/true);
        engine.Rule<LevelStatsController>().OnExtraCardEffect(settings.Parameter);
    } else {
        for (int i = 0; i < settings.Parameter; ++i) {
            auto& card = engine.CreateCard(settings.ExtraCardType);
            StockCards.push_back(&card);
            engine.StockController.AddCardToStock(card, /*randomize=*/true);
        }
    }

    // Each new card gets a rank that fits an open card of the table when it is drawn.
    if (settings.forceDeckMatch)
        for (auto* card : StockCards)
            card->SettingsInfo.DeckRiggedType = DeckRiggedType::ForceMatch;
}

void ExtraCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_isOpened)
        return;
    BaseCardAction::FindAutoCompletedActions(engine);
    AddAutoActions(engine, BlockingCards);
}

BaseUndoAction* ExtraCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<ExtraCardUndoAction>(*this); }

void ExtraCardUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    for (auto* card : Step.StockCards)
        engine.StockController.DeleteCardFromStock(*card, engine.OnlyLogic);
    auto& settings = Step.BaseCard.SettingsInfo;
    if (settings.ExtraCardType == CardType::Regular)
        engine.Rule<LevelStatsController>().OnExtraCardEffect(-settings.Parameter);
    engine.ReturnElementToTable(Step.BaseCard, Step.BlockingCards);
}
