#include "GameMechanics/Controllers/LevelStatsController.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/StockAction.h"

#include <algorithm>

LEVEL_RULE(LevelStatsController, LevelRulePlace::Statistics)

LevelStatsController::LevelStatsController(SolitaireEngine& engine)
    : LevelRule(engine),
      _isEnabled(engine.LevelConfig().LevelAnalytics.UseAnalytics) {}

void LevelStatsController::OnDealt() { Stats.StartDeckSize = Engine.StockController.CardCount(); }

static bool IsDeckCard(const StockAction& draw) {
    auto* card = draw.WasteCardResult.BaseCard;
    return card && card->SettingsInfo.CardSource == CardSource::Deck;
}

void LevelStatsController::OnUserAction(BaseUserAction& action) {
    if (!_isEnabled || action.IsChildAction())
        return;

    ++Stats.TotalActions;
    if (!action.AsStockAction())
        _drawsInARow = 0;
}

// Counts a draw from the stock, and reports the cards that the player could have played instead.
void LevelStatsController::OnStockAction(const StockAction& draw) {
    if (!_isEnabled)
        return;
    if (!draw.MissedCards.empty())
        Engine.Context.OnCardsMissed(Engine, static_cast<int32_t>(draw.MissedCards.size()));

    ++Stats.NextCards;
    if (IsDeckCard(draw))  // the card was in the stock from the beginning: it is no power-up, and wasn't bought or won during the level
        ++Stats.NextDeckCards;
    ++_drawsInARow;
    Stats.MaxStockStreak = std::max(Stats.MaxStockStreak, _drawsInARow);
}

// Subtracts a draw that was undone. The undo itself counts as a move, which ends a row of draws.
void LevelStatsController::OnUndoAction(BaseUndoAction& undo) {
    if (!_isEnabled)
        return;

    auto* undoneDraw = undo.Owner ? undo.Owner->AsStockAction() : nullptr;
    if (undoneDraw) {
        --Stats.NextCards;
        if (IsDeckCard(*undoneDraw))
            --Stats.NextDeckCards;
    }
    OnUserAction(undo);
}

// Counts cards that the player got for a streak, which is a number of cards played in a row.
void LevelStatsController::OnStreakCardsAdded(int32_t newCards, CardType type) {
    Count(Stats.ExtraStreakCards, newCards);
    if (type == CardType::Joker || type == CardType::DoubleJoker)
        Count(Stats.SpawnJokers, newCards);
    if (type == CardType::Wildcard)
        Count(Stats.SpawnWildcards, newCards);
}

// Counts an item that the player has used, such as a wildcard or an undo. The amount is negative if an undo gives the item back. Then
// wildcards and power-ups are subtracted, but boosters are counted once more: analytics and quests use these numbers as they are.
void LevelStatsController::LogCurrency(RewardType type, int32_t amount, LevelPayment payment) {
    if (!_isEnabled)
        return;
    Engine.Context.OnCurrencyUsed(Engine, type, amount, payment);

    int32_t change = amount > 0 ? 1 : -1;
    switch (type) {
    case RewardType::Wildcard: Stats.WildcardSpent += change; break;
    case RewardType::Undo: Stats.UndoSpent += change; break;
    case RewardType::ExtraCard:
        if (payment == LevelPayment::Unlimited)  // the player has watched a video for the cards
            ++Stats.ExtraCardAdSpent;
        else
            ++Stats.ExtraCardsSpent;
        break;
    case RewardType::TrashCan: ++Stats.TrashCanSpent; break;
    case RewardType::HappyJoker: ++Stats.HappyJokerSpent; break;
    case RewardType::Broom: ++Stats.BroomSpent; break;
    case RewardType::BalloonPowerUp: Stats.BalloonSpent += amount; break;
    case RewardType::MagnetPowerUp: Stats.MagnetSpent += amount; break;
    case RewardType::ZeppelinPowerUp: Stats.ZeppelinSpent += amount; break;
    default: break;
    }
}
