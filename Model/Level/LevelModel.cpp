#include "Model/Level/LevelModel.h"

#include "GameMechanics/Mechanics/CardsMastery/CardsMasteryLevelController.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Mechanics/CookieRush/CookieRushInLevelController.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalsController.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Model/Login/DynamicSettingsModel.h"
#include "Model/ModelOrder.h"
#include "Model/Progression/DynamicDifficultyModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/UserStateModel.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Login/LoginMessages.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/Economy/EasyModeSettings.h"
#include "Settings/Economy/StreakSettings.h"
#include "Settings/GeneralSettings.h"

// ---- Start of a level

void LevelModel::Initialize(const LoginResponse& loginResponse, UserData&) {
    _usedSeedManager.Initialize();
    LevelFinishedArgs.reset();
    _trackLevelActions = loginResponse.dynSett.trackLevelActions;
    _trackWrongPlay = loginResponse.dynSett.trackWrongPlay;
}

void LevelModel::StartLevel(const ::LevelJourneySettings& journey, std::optional<::MomsGiftLevelStarter> momsGift, bool resetRiggedCards,
                            int bonusDeckCards, std::vector<PowerUpLevelInfo> powerUps, std::optional<RewardType> powerUpBonusReward) {
    LevelFinishedArgs.reset();
    LevelJourneySettings = journey;
    _momsGiftLevelStarter = std::move(momsGift);
    _resetRiggedCards = resetRiggedCards;
    BonusDeckCards = bonusDeckCards + BonusRewardsModel::Instance().GetStartLevelExtraCards();
    _powerUpBonusReward = powerUpBonusReward;
    _powerUps = std::move(powerUps);
    UserStateModel::Instance().OnStartLevel();
}

LevelConfig LevelModel::CreateLevelConfig(LevelSettingsInput levelSettings, int64_t lastUpdatedTimestamp) {
    auto& progression = ProgressionModel::Instance();
    auto& difficultyModel = DynamicDifficultyModel::Instance();
    auto& dynamic = DynamicSettingsModel::Instance().DynamicSettings;
    auto& wallet = WalletModel::Instance();
    auto difficulty = LevelJourneySettings.UserDifficulty;
    int level = progression.CurrentUserJourneyLevel();
    bool isBonus = difficulty == LevelDifficulty::Bonus;

    LevelConfig config;
    config.LevelSettings = std::move(levelSettings);
    config.LastUpdatedTimestamp = lastUpdatedTimestamp;

    auto& stats = config.LevelProgressionStats;
    stats.IsEndGame = progression.IsEndGame();
    stats.UserJourneyLevel = level;
    if (GeneralSettings::Instance().forceUniqueSeeds)
        stats.UsedSeeds = _usedSeedManager.UsedSeeds();
    stats.CurrentLoseStreak = progression.CurrentLoseStreak();
    stats.CurrentWinningStreak = progression.CurrentWinningStreak();
    stats.BonusStartCards = difficultyModel.ExtraCards();
    stats.RiggedForceMatchLastCards = difficultyModel.GetForceMatchLastCards();
    stats.OverrideMomsGiftControl = difficultyModel.OverrideMomsGiftControl(level, difficulty, stats.CurrentWinningStreak);
    stats.BonusCardsModifier = progression.GetExtraCardsModifier(difficulty);
    stats.WinningStreakPenalty = progression.GetLongWinningStreakPenalty();
    stats.MaxForceNoMatchMomsGift = dynamic.maxForceNoMatch;

    config.LevelJourneySettings = LevelJourneySettings;
    config.MomsGiftLevelStarter = _momsGiftLevelStarter;
    config.LevelAnalytics = {true, _trackLevelActions, _trackWrongPlay};

    auto& own = config.LevelWallet;
    own.UnlimitedLives = wallet.LivesUnlimited();
    own.UnlimitedUndo = wallet.Wallet().UndoWallet.IsUnlimitedMode();
    own.WildcardFree = wallet.Wallet().WildcardWallet.IsUnlimitedMode() ? 1 : 0;
    own.CanUseExtraCardsPaidAddition = true;
    own.PowerUps = _powerUps;
    own.SwapPowerUpCards = dynamic.platformSettings.powerUpsSettings.swapCards;
    if (_powerUpBonusReward)
        own.PowerUps.push_back({*_powerUpBonusReward, false, false, false});

    auto& streak = config.LevelStreakSettings;
    streak = StreakSettings::Instance().CreateForLevel(level, config.LevelSettings.Board);
    if (_streakRandomCards.empty())
        _streakRandomCards = streak.StreakRandomCards;
    streak.StreakRandomCards = _streakRandomCards;
    streak.PowerUpsImpactStreaksOnPlay = dynamic.platformSettings.powerUpsSettings.impactStreakOnPlay;
    streak.PowerUpsImpactStreaksOnStock = dynamic.platformSettings.powerUpsSettings.impactStreakOnStock;
    streak.DynamicBalloonTargeting = dynamic.platformSettings.dynamicBalloonTargeting;

    own.WildcardEnabled = level > 3 && !isBonus;
    own.UndoEnabled = level > 1;
    own.BuyExtraCardsEnabled = level > 2;
    own.EnabledWildcardHint = streak.StreakEnabled && level > 15 && !isBonus;
    own.AdBonusCards = BonusDeckCards;
    for (auto& booster : wallet.Wallet().BoosterWallet.Boosters)
        if (booster.IsUnlimitedMode())
            own.BoostersUnlimited.push_back(booster.RewardType);
    own.FirstBuyRig = EconomySettings::Instance().GetBuyCardsRig(level);
    UserStateModel::Instance().PrepareLevel(config);
    // Do this after PrepareLevel, which sets IsSolitaireLeague. All levels of the league pay the same number of coins, and have their
    // own table of extra cards.
    own.CoinReward = EconomySettings::Instance().GetLevelWonCoinReward(difficulty, config.LevelLiveEvents.IsSolitaireLeague);
    UpdateProgressionStats(config);
    BonusDeckCards = 0;
    return config;
}

void LevelModel::UpdateProgressionStats(LevelConfig& config) const {
    auto& easyMode = EasyModeSettings::Instance();
    auto& stats = config.LevelProgressionStats;
    auto difficulty = LevelJourneySettings.UserDifficulty;
    int tries = stats.CurrentLoseStreak;
    if (config.LevelLiveEvents.IsSolitaireLeague) {
        stats.NumberOfRiggedCards = easyMode.GetNumberOfRiggedCardsForSolitaireLeague(tries, difficulty);
        stats.EasyModeCards = easyMode.GetBonusCardsSolitaireLeague(tries, difficulty);
    } else {
        stats.NumberOfRiggedCards = easyMode.GetNumberOfRiggedCards(stats.UserJourneyLevel, difficulty, tries);
        stats.EasyModeCards = easyMode.GetBonusCards(stats.UserJourneyLevel, difficulty, tries);
        stats.RiggedForceMatchLastCards += easyMode.GetNumberOfLastRiggedCards(stats.UserJourneyLevel, difficulty, tries);
    }
    if (_resetRiggedCards)
        stats.NumberOfRiggedCards = stats.BonusStartCards = stats.RiggedForceMatchLastCards = 0;
    stats.VideoAdBonusCard = BonusDeckCards;
}

// ---- End of a level

static PlayedCards CountPlayedCards(const SolitaireEngine& engine) {
    PlayedCards played;
    auto count = [&](int32_t& number, const CardFilter& filter) {
        for (auto* card : engine.WastePileController.WasterCards)
            if (auto* ranked = dynamic_cast<CardWithRank*>(card))
                number += ranked->IsMatching(filter);
    };
    for (auto [number, suit] : {std::pair(&played.Clubs, CardSuit::Clubs),
                                {&played.Spades, CardSuit::Spades},
                                {&played.Hearts, CardSuit::Hearts},
                                {&played.Diamonds, CardSuit::Diamonds}})
        count(*number, {.FilterType = CardFilterType::Suit, .TargetSuit = suit});
    for (auto [number, colour] : {std::pair(&played.Red, CardColor::Red), {&played.Black, CardColor::Black}})
        count(*number, {.TargetColor = colour});
    return played;
}

void LevelModel::FinishLevel(const LevelEndResultState& result, SolitaireEngine& engine) {
    Statistics.OnLevelFinished(engine, result);
    ::LevelFinishedArgs args;
    args.Won = result.LevelCurrentState == LevelCurrentState::Won;
    args.LevelConfig = std::make_shared<const ::LevelConfig>(engine.LevelConfig());
    _streakRandomCards = args.LevelConfig->LevelStreakSettings.StreakRandomCards;
    args.Coins = result.Coins;
    args.LevelStats = engine.Rule<LevelStatsController>().Stats;
    args.RemainingCards = engine.StockController.CardCount();
    for (auto* card : engine.StockController.GetStockCards())
        if (auto* powerUp = dynamic_cast<PowerUpDeckCard*>(card); powerUp && powerUp->ReturnOnUnused)
            args.UnusedPowersUp.push_back(powerUp->GetMyMappingBaseRewardType());
    args.PlayedCards = CountPlayedCards(engine);
    auto& goals = engine.Rule<LevelGoalsController>();
    goals.Sync();
    for (auto& goal : goals.Goals)
        args.CompletedGoals[goal.Kind->GoalsType] = std::max(0, goal.Completed());
    if (args.Won) {
        _usedSeedManager.Clear();
        _usedSeedManager.Save();
        args.Stars = engine.LevelConfig().LevelProgressionStats.IsEndGame ? 0 : 1;
        args.CardsTreasuryPoints = engine.Rule<CardsMasteryLevelController>().TotalClaimedPoints;
        args.CookieRushPoints = engine.Rule<CookieRushInLevelController>().Amount;
    } else {
        _usedSeedManager.AddSeed(engine.StartSeed);
    }
    LevelFinishedArgs = std::move(args);
}

void LevelModel::GiveBackStart() {
    WalletModel::Instance().RemoveReserveLineOnQuit();
    for (auto& powerUp : std::exchange(_powerUps, {}))
        if (powerUp.ReturnIfUnused)
            Reward{powerUp.RewardType, 1, 0, {}}.Assign(RewardSource::UnusedInLevel);
}

MODEL(LevelModel)
