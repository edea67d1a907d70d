#pragma once

#include "GameMechanics/PropellerHelper.h"

#include <string_view>

class SolitaireEngine;
enum class RewardType : int32_t;

// What cards cost and are worth inside a level.
struct LevelPrices {
    int32_t ExtraMovesCardCount = 5;
    int32_t ExtraMovesLoseStreakStart = 3;
    int32_t ExtraMovesLoseStreakAdition = 5;
    int32_t ExtraMovesMaxCardsAddition = 15;
    int64_t ExtraMovesPrice = 900;
    int64_t ExtraMovesPricesAddition = 0;
    int64_t MaxExtraMovesPrice = 900;
    bool GiveWildcardOnMultiplerExtramoves = false;
    int32_t VideoAdExtraCards = 3;
    int32_t StockCardRewardMultiplier = 1;
    int32_t RegularCardRewardValue = 1;
    int32_t WildcardRewardValue = 2;
    int32_t SpecialCardRewardValue = 2;
    int32_t minDeckSizeEndGame = 0;
};

// What a wildcard was paid with: one of the level's free ones, coins, or one that the player owned.
enum class WildcardBuyType : int32_t { Free, Buy, Used };

// What the player gives for anything inside a level. Without limit: for a while, or for a video.
enum class LevelPayment : int32_t { Owned, Coins, Unlimited };

// All that the rules need from outside. Tests and solvers use it as it is; the game fills it from its settings and models.
class LevelSurroundings {
public:
    virtual ~LevelSurroundings() = default;

    LevelPrices prices;
    ::PropellerHelper PropellerHelper;  // what copters like

    virtual void ReportError(std::string_view message);  // to the log
    virtual int64_t UndoAmount() const { return 0; }     // undos that the player owns
    virtual void ReturnWildcard(WildcardBuyType type, int64_t price) {}  // one that was taken back
    virtual void SpendBooster(RewardType type) {}
    virtual void ReturnBooster(RewardType type) {}                           // one that was used and taken back
    virtual void TakeBackBoughtBooster(RewardType type, int64_t price) {}  // and pays for it
    virtual void ClearSeeds(int64_t lastUnused) {}       // all seeds of the level have been played

    // ---- of a run that is played for real: what is told at once. All else stays in its LevelStats.
    virtual void OnCurrencyUsed(SolitaireEngine& engine, RewardType type, int32_t amount, LevelPayment payment) {}  // below 0: taken back
    virtual void OnCardsMissed(SolitaireEngine& engine, int32_t count) {}  // they could have been played when the player drew
};
