#pragma once

#include "GameMechanics/Data/CardMasteryLevelInput.h"
#include "GameMechanics/Data/LevelCoinReward.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Data/MomsGift.h"
#include "GameMechanics/Data/PowerUpLevelInfo.h"

class LevelSurroundings;

struct LevelAnalytics {
    bool UseAnalytics = false;
    bool TrackUserActions = false;
    bool TrackWrongPlay = false;
};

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
    WalkingPathLevelInput WalkingPathLevelInput;
    CardMasteryLevelInput CardMastery;
};

struct LevelProgressionStats {
    std::vector<int64_t> UsedSeeds;  // already played by this player on this level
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

// Everything that one run of a level is started with. Made anew for every attempt; the engine reads it.
struct LevelConfig {
    LevelSettingsInput LevelSettings;  // the run's own copy
    ::LevelJourneySettings LevelJourneySettings;
    std::optional<::MomsGiftLevelStarter> MomsGiftLevelStarter;
    ::LevelAnalytics LevelAnalytics;
    ::LevelWallet LevelWallet;
    ::LevelStreakSettings LevelStreakSettings;
    ::LevelLiveEvents LevelLiveEvents;
    ::LevelProgressionStats LevelProgressionStats;
    int64_t Seed = 0;  // above 0: this one and no other
    int64_t LastUpdatedTimestamp = 0;

    // Fixes the size of the start deck.
    void Initialize(const LevelSurroundings& surroundings);
    int GetStartDeckSize() const { return _startDeckSize; }

    // The seed of a run: the forced one, one for the gift, or one that this player hasn't had yet.
    int64_t GetMySeed(LevelSurroundings& surroundings, FreeRandom& random) const;

    bool HasMomGift() const { return MomsGiftLevelStarter && MomsGiftLevelStarter->Enabled && !MomsGiftLevelStarter->Rewards.empty(); }
    // Stock cards that must not match the table when drawn.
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
