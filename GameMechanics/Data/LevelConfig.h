#pragma once

#include "GameMechanics/Data/CardMasteryLevelInput.h"
#include "GameMechanics/Data/LevelCoinReward.h"
#include "GameMechanics/Data/LevelJourneySettings.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Data/MomsGift.h"
#include "GameMechanics/Data/PowerUpLevelInfo.h"

class LevelContext;

struct LevelAnalytics {
    bool UseAnalytics = false;
    bool TrackUserActions = false;
    bool TrackWrongPlay = false;
};

// What the player brings into a run, and may use and earn in it.
struct LevelWallet {
    bool UnlimitedLives = false;
    bool UnlimitedUndo = false;
    bool UndoEnabled = true;
    bool WildcardEnabled = true;
    bool BuyExtraCardsEnabled = true;
    int32_t WildcardFree = 0;
    std::optional<LevelCoinReward> CoinReward;
    int32_t AdBonusCards = 0;
    int32_t BonusPlayCardCoins = 5;
    std::optional<BuyCardsRig> FirstBuyRig;
    bool EnabledWildcardHint = false;
    bool CanUseExtraCardsPaidAddition = false;
    std::vector<RewardType> BoostersUnlimited;
    std::vector<PowerUpLevelInfo> PowerUps;
    bool SwapPowerUpCards = false;
};

struct LevelStreakSettings {
    bool StreakEnabled = true;
    std::vector<OneStreakData> Streaks;
    bool NextStreakEnabled = false;
    std::vector<OneStreakData> NextCardStreaks;
    std::vector<CardSettingsInfo> StreakRandomCards;
    bool PowerUpsImpactStreaksOnPlay = false;
    bool PowerUpsImpactStreaksOnStock = false;
    bool DynamicBalloonTargeting = false;
};

struct WalkingPathLevelInput {
    int32_t Stage = 0, TotalStages = 0;
};

struct LevelLiveEvents {
    bool IsSolitaireLeague = false;
    bool EnabledCookieRush = false;
    bool EnabledSuperCopter = false;
    bool CanEarnGloves = false;
    bool CanEarnRainbowJars = false;
    int32_t SolitaireLeagueRound = 0;
    ::WalkingPathLevelInput WalkingPathLevelInput;
    CardMasteryLevelInput CardMastery;
};

// How the player has done so far, and how that changes the deck of this run.
struct LevelProgressionStats {
    std::vector<int64_t> UsedSeeds;  // seeds that this player has already had in this level
    int32_t CurrentLoseStreak = 0;
    int32_t CurrentWinningStreak = 0;
    int32_t NumberOfRiggedCards = 0;
    int32_t BonusStartCards = 0;
    int32_t EasyModeCards = 0;
    int32_t BonusCardsModifier = 0;
    int32_t WinningStreakPenalty = 0;
    int32_t RiggedForceMatchLastCards = 0;
    int32_t WalkingPathCards = 0;
    int32_t VideoAdBonusCard = 0;
    int32_t NoMatch = 0;
    bool IsEndGame = false;
    int32_t UserJourneyLevel = 0;
    bool OverrideMomsGiftControl = false;
    int32_t MaxForceNoMatchMomsGift = 0;

    int GetTotalBonusCards() const {
        return BonusStartCards + EasyModeCards + BonusCardsModifier + WinningStreakPenalty + VideoAdBonusCard + WalkingPathCards;
    }
};

// Everything with which one run of a level is started. The game creates a new one for every attempt.
struct LevelConfig {
    LevelSettingsInput LevelSettings;  // a copy for this run
    ::LevelJourneySettings LevelJourneySettings;
    std::optional<::MomsGiftLevelStarter> MomsGiftLevelStarter;
    ::LevelAnalytics LevelAnalytics;
    ::LevelWallet LevelWallet;
    ::LevelStreakSettings LevelStreakSettings;
    ::LevelLiveEvents LevelLiveEvents;
    ::LevelProgressionStats LevelProgressionStats;
    int64_t Seed = 0;  // above 0: use exactly this seed
    int64_t LastUpdatedTimestamp = 0;

    // Calculates the size of the start deck.
    void Initialize(const LevelContext& context);
    int GetStartDeckSize() const { return _startDeckSize; }

    // Returns the seed for a run: Seed if it is set, one for the current level of Mom's Gift (a bonus for won levels in a row), or one
    // that this player hasn't had yet.
    int64_t GetMySeed(LevelContext& context, FreeRandom& random) const;

    bool HasMomGift() const { return MomsGiftLevelStarter && MomsGiftLevelStarter->Enabled && !MomsGiftLevelStarter->Rewards.empty(); }
    // Returns how many cards of the stock get DeckRiggedType::ForceNoMatch, which makes the level harder.
    int GetNoMatch(FreeRandom& random) const { return LevelProgressionStats.NoMatch + GetMomsGiftNoMatch(random); }
    int GetMomsGiftNoMatch(FreeRandom& random) const;

private:
    int CalculateBaseStartDeckSize() const;
    bool ShouldUseSpecificSeedMomsGift() const {
        return LevelJourneySettings.MomGiftControl || LevelProgressionStats.OverrideMomsGiftControl;
    }
    const BotOutputData* GetMomSeed(FreeRandom& random) const;

    int32_t _startDeckSize = 0;
};
