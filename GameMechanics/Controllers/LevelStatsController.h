#pragma once

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Data/LevelStats.h"
#include "GameMechanics/LevelContext.h"

class StockAction;

// Counts what happens in a run of a real player (LevelAnalytics::UseAnalytics). For solvers it only sets StartDeckSize. Counts moves and
// undos by itself; everything else is reported by the code that does it:
//
//     engine.Rule<LevelStatsController>().LogCurrency(RewardType::Broom, 1, LevelPayment::Owned);
class LevelStatsController final : public LevelRule {
public:
    explicit LevelStatsController(SolitaireEngine& engine);

    LevelStats Stats;

    void OnStockAction(const StockAction& draw);
    // The amount is negative if an undo takes something back.
    void OnExtraCardEffect(int32_t amount) { Count(Stats.ExtraEffectCards, amount); }
    void OnStreakCardsAdded(int32_t newCards, CardType type);
    void StreakCompleted(int32_t amount) { Count(Stats.StreaksCompleted, amount); }
    void OnSpawnPropeller(int32_t amount) { Count(Stats.SpawnPropellers, amount); }
    void LogCurrency(RewardType type, int32_t amount, LevelPayment payment);

    std::string Describe() const override { return {}; }
    void OnDealt() override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override;

private:
    void Count(int32_t& number, int32_t amount) const { number += _isEnabled ? amount : 0; }

    const bool _isEnabled;
    int32_t _drawsInARow = 0;
};
