#pragma once

#include "GameMechanics/Data/LevelStats.h"

#include <map>
#include <memory>
#include <vector>

enum class LevelGoalsType : int32_t;
enum class RewardType : int32_t;

struct LevelConfig;

// The number of cards on the waste pile by suit and colour. A card may count several times, for example as hearts and as red.
struct PlayedCards {
    int32_t Clubs = 0, Spades = 0, Hearts = 0, Diamonds = 0, Red = 0, Black = 0;
};

// The result of a level. Each model gets it in `OnLevelFinished`.
struct LevelFinishedArgs {
    bool Won = false;
    std::shared_ptr<const ::LevelConfig> LevelConfig;  // shared, because the home screen reads it after the level is gone
    ::LevelStats LevelStats;
    int32_t Stars = 0;
    int64_t Coins = 0, VideoAdCoins = 0;
    int32_t CardsTreasuryPoints = 0;  // for CardsMastery, despite the name not for CardTreasuryOffer
    int32_t CookieRushPoints = 0;
    int32_t RemainingCards = 0;
    ::PlayedCards PlayedCards;
    std::map<LevelGoalsType, int32_t> CompletedGoals;  // how much of each goal was cleared
    std::vector<RewardType> UnusedPowersUp;  // power-ups that the player has brought but not used, and gets back

    int64_t EarnedCoins() const { return Coins + VideoAdCoins; }
    int RewardMultiplier() const;
    bool IsBonusLevel() const;

    // Points that the events get for this level. Bonus levels bring none.
    int GetBasePointsForAnything() const;  // depends on the difficulty; 0 for a lost level
    int GetTrophyPoints(bool isLevelWin) const;
    int GetLuckyGuessPoints() const { return Won && !IsBonusLevel() ? RewardMultiplier() : 0; }
    int GetBlackJackPoints() const { return GetLuckyGuessPoints(); }
    int GetGloves() const;
    int GetHappyMealPoints() const;
    int GetBattlePassPoints() const { return GetBasePointsForAnything(); }
    int GetKittyEventPoints() const { return GetBasePointsForAnything(); }
    int GetTeamBattlePoints() const { return GetBasePointsForAnything(); }
    int GetSolitaireLeaguePoints() const { return GetBasePointsForAnything(); }
    int GetCookieRushPoints() const { return Won && !IsBonusLevel() ? CookieRushPoints * RewardMultiplier() : 0; }
    int GetCarRacePoints() const { return Won && !IsBonusLevel() ? 1 : 0; }
    int GetSuperCopterPoints() const;
};
