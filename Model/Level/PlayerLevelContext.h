#pragma once

#include "GameMechanics/LevelContext.h"

// Gives the rules of a level access to the player's wallet, the game's settings and analytics.
class PlayerLevelContext : public LevelContext {
public:
    PlayerLevelContext();
    void ReportError(std::string_view message) override;
    int64_t UndoAmount() const override;
    void ReturnWildcard(WildcardBuyType type, int64_t price) override;
    void SpendBooster(RewardType type) override;
    void ReturnBooster(RewardType type) override;
    void RefundBoughtBooster(RewardType type, int64_t price) override;
    void ClearSeeds(int64_t lastUnused) override;
    void OnCurrencyUsed(SolitaireEngine& engine, RewardType type, int32_t amount, LevelPayment payment) override;
    void OnCardsMissed(SolitaireEngine& engine, int32_t count) override;
};
