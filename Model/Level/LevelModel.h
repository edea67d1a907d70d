#pragma once

#include "GameMechanics/SolitaireEngine.h"
#include "Model/BaseModel.h"

// What a level brought: every model looks at it, in turn.
struct LevelFinishedArgs {
    bool Won = false;
    ::LevelJourneySettings LevelJourneySettings;
    std::shared_ptr<const ::LevelConfig> LevelConfig;  // stays when the level has gone: the home screen reads on
    int32_t Stars = 0;
    int64_t Coins = 0, VideoAdCoins = 0;
    int32_t CardsTreasuryPoints = 0, CookieRushPoints = 0;
    int32_t RemainingCards = 0;
    std::vector<RewardType> UnusedPowersUp;  // go back to the player

    int64_t EarnedCoins() const { return Coins + VideoAdCoins; }
    int RewardMultiplier() const;
    bool IsBonusLevel() const;

    // What the events get for it. Bonus levels bring none of them anything.
    int GetBasePointsForAnything() const;  // by difficulty; 0 for a loss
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

// The seeds of the last lost tries, so that the next one is dealt differently.
class UsedSeedManager {
public:
    static constexpr size_t MaxUsedSeedSize = 2;

    void Initialize();
    void Clear() { _seeds.clear(); }
    void Save();
    void AddSeed(int64_t seed);
    void ClearSeeds(int64_t exclude);
    const std::vector<int64_t>& UsedSeeds() const { return _seeds; }

private:
    std::vector<int64_t> _seeds;  // the oldest first
};

// Stands between the player's state and a level: what goes into it, and what comes out.
class LevelModel : public BaseModel<LevelModel> {
public:
    ::LevelJourneySettings LevelJourneySettings;  // of the level being played
    std::optional<::LevelFinishedArgs> LevelFinishedArgs;
    int32_t BonusDeckCards = 0;

    void StartLevel(const ::LevelJourneySettings& journey, std::optional<::MomsGiftLevelStarter> momsGift, bool resetRiggedCards,
                    int bonusDeckCards, std::vector<PowerUpLevelInfo> powerUps, std::optional<RewardType> powerUpBonusReward);
    LevelConfig CreateLevelConfig(LevelSettingsInput levelSettings, int64_t lastUpdatedTimestamp);
    void FinishLevel(const LevelEndResultState& result, SolitaireEngine& engine);
    void ClearSeeds(int64_t exclude) { _usedSeedManager.ClearSeeds(exclude); }

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;

private:
    void UpdateProgressionStats(LevelConfig& config) const;

    std::optional<::MomsGiftLevelStarter> _momsGiftLevelStarter;
    std::vector<PowerUpLevelInfo> _powerUps;
    std::optional<RewardType> _powerUpBonusReward;
    std::vector<CardSettingsInfo> _streakRandomCards;  // every level shuffles them on, so that chance gives others each time
    bool _resetRiggedCards = false;
    bool _trackLevelActions = false, _trackWrongPlay = true;
    UsedSeedManager _usedSeedManager;
};

// What the rules of a level need from the player's side.
class PlayerSurroundings : public LevelSurroundings {
public:
    PlayerSurroundings();
    void ReportError(std::string_view message) override;
    int64_t UndoAmount() const override;
    void ClearSeeds(int64_t lastUnused) override { LevelModel::Instance().ClearSeeds(lastUnused); }
};
