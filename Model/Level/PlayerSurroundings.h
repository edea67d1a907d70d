#pragma once

#include "GameMechanics/LevelSurroundings.h"

// What the rules of a level need from the player's side.
class PlayerSurroundings : public LevelSurroundings {
public:
    PlayerSurroundings();
    void ReportError(std::string_view message) override;
    int64_t UndoAmount() const override;
    void ReturnWildcard(WildcardBuyType type, int64_t price) override;
    void SpendBooster(RewardType type) override;
    void ReturnBooster(RewardType type) override;
    void TakeBackBoughtBooster(RewardType type, int64_t price) override;
    void ClearSeeds(int64_t lastUnused) override;
    void OnCurrencyUsed(SolitaireEngine& engine, RewardType type, int32_t amount, LevelPayment payment) override;
    void OnCardsMissed(SolitaireEngine& engine, int32_t count) override;
};
