#pragma once

#include "GameMechanics/PropellerHelper.h"

#include <string_view>

class SolitaireEngine;
enum class RewardType : int32_t;

// Settings for extra cards and their prices, and for the coins that a win pays for cards left in the stock.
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

// How the player got a wildcard. Free: the level gives it for nothing. Buy: for coins. Used: from the player's own supply.
enum class WildcardBuyType : int32_t { Free, Buy, Used };

// How the player pays for something inside a level. Unlimited: it costs nothing, because it is free for a limited time or the player
// has watched a video for it.
enum class LevelPayment : int32_t { Owned, Coins, Unlimited };

// What the rules of a level need from the rest of the game: prices, the player's items, analytics. Tests and solvers use this class as it
// is. PlayerLevelContext connects it to the real settings and the player's wallet.
class LevelContext {
public:
    virtual ~LevelContext() = default;

    LevelPrices prices;
    ::PropellerHelper PropellerHelper;  // how copters choose their targets

    virtual void ReportError(std::string_view message);  // writes to the log
    virtual int64_t UndoAmount() const { return 0; }     // undos that the player owns
    // Called when an undo has removed the wildcard. Gives the wildcard back or refunds its price.
    virtual void ReturnWildcard(WildcardBuyType type, int64_t price) {}
    virtual void SpendBooster(RewardType type) {}
    virtual void ReturnBooster(RewardType type) {}  // called when the use of a booster was undone
    virtual void RefundBoughtBooster(RewardType type, int64_t price) {}  // called when a purchase was undone: refunds the price
    virtual void ClearSeeds(int64_t lastUnused) {}  // the player has now had all seeds of the level: allow all except lastUnused again

    // ---- Events of a real player's run that are reported at once
    // LevelStats counts everything else. The amount is negative if an undo gives something back.
    virtual void OnCurrencyUsed(SolitaireEngine& engine, RewardType type, int32_t amount, LevelPayment payment) {}
    virtual void OnCardsMissed(SolitaireEngine& engine, int32_t count) {}  // cards that the player could have played instead of drawing
};
