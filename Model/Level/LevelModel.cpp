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

// Remembers how the player wants to play the next level. The level screen opens after this, and calls CreateLevelConfig.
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

    std::vector<RewardType> powerUpsToReturn;
    for (auto& powerUp : _powerUps)
        if (powerUp.ReturnIfUnused)
            powerUpsToReturn.push_back(powerUp.RewardType);
    WalletModel::Instance().SetPowerUpsInLevel(std::move(powerUpsToReturn));
}

// Collects everything that influences a run of a level: its file, the player's wallet, bonuses and streaks, and the running events.
LevelConfig LevelModel::CreateLevelConfig(LevelSettingsInput levelSettings, int64_t lastUpdatedTimestamp) {
    LevelConfig config;
    config.LevelSettings = std::move(levelSettings);
    config.LastUpdatedTimestamp = lastUpdatedTimestamp;
    config.LevelJourneySettings = LevelJourneySettings;
    config.MomsGiftLevelStarter = _momsGiftLevelStarter;
    config.LevelAnalytics = {true, _trackLevelActions, _trackWrongPlay};
    config.LevelProgressionStats = CreateProgressionStats();
    config.LevelStreakSettings = CreateStreakSettings(config.LevelSettings.Board);
    config.LevelWallet = CreateLevelWallet(config.LevelStreakSettings.StreakEnabled);
    UserStateModel::Instance().PrepareLevel(config);

    // Do this after PrepareLevel, which sets IsSolitaireLeague. All levels of the league pay the same number of coins, and have their
    // own table of extra cards.
    config.LevelWallet.CoinReward =
        EconomySettings::Instance().GetLevelWonCoinReward(LevelJourneySettings.UserDifficulty, config.LevelLiveEvents.IsSolitaireLeague);
    UpdateProgressionStats(config);  // makes the level easier for a player who has lost several times in a row
    BonusDeckCards = 0;  // the player gets these extra cards only for one try
    return config;
}

// Describes how the player has done lately. The level gets easier or harder by this: the stock has more or fewer cards, and more or fewer
// of them fit the open cards.
LevelProgressionStats LevelModel::CreateProgressionStats() const {
    auto& progression = ProgressionModel::Instance();
    auto& dynamicDifficulty = DynamicDifficultyModel::Instance();
    auto difficulty = LevelJourneySettings.UserDifficulty;

    LevelProgressionStats stats;
    stats.IsEndGame = progression.IsEndGame();
    stats.UserJourneyLevel = progression.CurrentUserJourneyLevel();
    if (GeneralSettings::Instance().forceUniqueSeeds)
        stats.UsedSeeds = _usedSeedManager.UsedSeeds();
    stats.CurrentLoseStreak = progression.CurrentLoseStreak();
    stats.CurrentWinningStreak = progression.CurrentWinningStreak();
    stats.BonusStartCards = dynamicDifficulty.ExtraCards();
    stats.RiggedForceMatchLastCards = dynamicDifficulty.GetForceMatchLastCards();
    // Mom's Gift is a bonus for wins in a row. Levels have special deals for players who bring it, but only some levels use them. After
    // many wins in a row, this flag makes the next level use them, too.
    stats.OverrideMomsGiftControl =
        dynamicDifficulty.OverrideMomsGiftControl(stats.UserJourneyLevel, difficulty, stats.CurrentWinningStreak);
    stats.BonusCardsModifier = progression.GetExtraCardsModifier(difficulty);
    stats.WinningStreakPenalty = progression.GetLongWinningStreakPenalty();
    // With these deals, some cards of the stock may be less useful, to make up for the gift. This is their largest number.
    stats.MaxForceNoMatchMomsGift = DynamicSettingsModel::Instance().DynamicSettings.maxForceNoMatch;
    return stats;
}

// Describes the rewards for a streak, several cards played in a row. Some rewards are cards from the list _streakRandomCards. Each level
// shuffles this list when it starts, and FinishLevel keeps the new order for the next level.
LevelStreakSettings LevelModel::CreateStreakSettings(const LevelSettingsBoard& board) {
    int level = ProgressionModel::Instance().CurrentUserJourneyLevel();
    auto streak = StreakSettings::Instance().CreateForLevel(level, board);
    if (_streakRandomCards.empty())  // the first level since the start of the game
        _streakRandomCards = streak.StreakRandomCards;
    streak.StreakRandomCards = _streakRandomCards;

    auto& platformSettings = DynamicSettingsModel::Instance().DynamicSettings.platformSettings;
    streak.PowerUpsImpactStreaksOnPlay = platformSettings.powerUpsSettings.impactStreakOnPlay;
    streak.PowerUpsImpactStreaksOnStock = platformSettings.powerUpsSettings.impactStreakOnStock;
    streak.DynamicBalloonTargeting = platformSettings.dynamicBalloonTargeting;
    return streak;
}

// Describes what the player may use in the level, such as power-ups, wildcards and undos.
LevelWallet LevelModel::CreateLevelWallet(bool areStreaksEnabled) const {
    auto& playersWallet = WalletModel::Instance().Wallet();
    LevelWallet wallet;
    wallet.UnlimitedLives = WalletModel::Instance().LivesUnlimited();
    wallet.UnlimitedUndo = playersWallet.UndoWallet.IsUnlimitedMode();
    wallet.WildcardFree = playersWallet.WildcardWallet.IsUnlimitedMode() ? 1 : 0;  // "unlimited" means one free wildcard in each level
    wallet.CanUseExtraCardsPaidAddition = true;  // after several lost levels, the player gets more cards for the same coins
    for (auto& booster : playersWallet.BoosterWallet.Boosters)
        if (booster.IsUnlimitedMode())
            wallet.BoostersUnlimited.push_back(booster.RewardType);

    wallet.PowerUps = _powerUps;
    wallet.SwapPowerUpCards = DynamicSettingsModel::Instance().DynamicSettings.platformSettings.powerUpsSettings.swapCards;
    if (_powerUpBonusReward)  // a free one, which the player doesn't get back if it isn't used
        wallet.PowerUps.push_back({.RewardType = *_powerUpBonusReward});

    constexpr int FirstLevelWithUndo = 2, FirstLevelWithExtraCards = 3, FirstLevelWithWildcard = 4, FirstLevelWithWildcardHint = 16;
    int level = ProgressionModel::Instance().CurrentUserJourneyLevel();
    bool isBonusLevel = LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus;
    wallet.UndoEnabled = level >= FirstLevelWithUndo;
    wallet.BuyExtraCardsEnabled = level >= FirstLevelWithExtraCards;
    wallet.WildcardEnabled = level >= FirstLevelWithWildcard && !isBonusLevel;
    // The hint appears when a wildcard would complete a streak.
    wallet.EnabledWildcardHint = areStreaksEnabled && level >= FirstLevelWithWildcardHint && !isBonusLevel;
    wallet.AdBonusCards = BonusDeckCards;
    wallet.FirstBuyRig = EconomySettings::Instance().GetBuyCardsRig(level);  // the cards that the first purchase in the level brings
    return wallet;
}

// Helps a player who has lost several times in a row: the stock has more cards (EasyModeCards), and more of them are rigged, which means
// that they fit an open card.
void LevelModel::UpdateProgressionStats(LevelConfig& config) const {
    auto& easyMode = EasyModeSettings::Instance();
    auto& stats = config.LevelProgressionStats;
    auto difficulty = LevelJourneySettings.UserDifficulty;
    int lossesInARow = stats.CurrentLoseStreak;
    if (config.LevelLiveEvents.IsSolitaireLeague) {
        stats.NumberOfRiggedCards = easyMode.GetNumberOfRiggedCardsForSolitaireLeague(lossesInARow, difficulty);
        stats.EasyModeCards = easyMode.GetBonusCardsSolitaireLeague(lossesInARow, difficulty);
    } else {
        stats.NumberOfRiggedCards = easyMode.GetNumberOfRiggedCards(stats.UserJourneyLevel, difficulty, lossesInARow);
        stats.EasyModeCards = easyMode.GetBonusCards(stats.UserJourneyLevel, difficulty, lossesInARow);
        // The last cards of the stock that will fit an open card. CreateProgressionStats may already have set some; this adds more.
        stats.RiggedForceMatchLastCards += easyMode.GetNumberOfLastRiggedCards(stats.UserJourneyLevel, difficulty, lossesInARow);
    }

    // A developer tries out a level without rigged cards. BonusStartCards are extra cards that players get in some levels after a purchase,
    // or when they come back to the game. All other extra cards stay.
    if (_resetRiggedCards) {
        stats.NumberOfRiggedCards = 0;
        stats.BonusStartCards = 0;
        stats.RiggedForceMatchLastCards = 0;
    }
    stats.VideoAdBonusCard = BonusDeckCards;  // extra cards for a watched video, or from a gift
}

// ---- End of a level

// Counts the cards on the waste, the pile of played cards.
static int32_t CountPlayedCards(const SolitaireEngine& engine, const CardFilter& filter) {
    int32_t count = 0;
    for (auto* card : engine.WastePileController.WasterCards) {
        auto* cardWithRank = dynamic_cast<CardWithRank*>(card);
        if (cardWithRank && cardWithRank->IsMatching(filter))
            ++count;
    }
    return count;
}

static PlayedCards CountPlayedCards(const SolitaireEngine& engine) {
    auto countSuit = [&](CardSuit suit) { return CountPlayedCards(engine, {.FilterType = CardFilterType::Suit, .TargetSuit = suit}); };
    auto countColor = [&](CardColor color) { return CountPlayedCards(engine, {.TargetColor = color}); };
    return {.Clubs = countSuit(CardSuit::Clubs),
            .Spades = countSuit(CardSuit::Spades),
            .Hearts = countSuit(CardSuit::Hearts),
            .Diamonds = countSuit(CardSuit::Diamonds),
            .Red = countColor(CardColor::Red),
            .Black = countColor(CardColor::Black)};
}

// Returns the power-ups that are still in the stock. The player gets them back, except those that were free.
static std::vector<RewardType> FindUnusedPowerUps(const SolitaireEngine& engine) {
    std::vector<RewardType> unused;
    for (auto* card : engine.StockController.GetStockCards()) {
        auto* powerUp = dynamic_cast<PowerUpDeckCard*>(card);
        if (powerUp && powerUp->ReturnOnUnused)
            unused.push_back(powerUp->GetMyMappingBaseRewardType());
    }
    return unused;
}

void LevelModel::OnMoveFinished(const SolitaireEngine& engine) { WalletModel::Instance().SetPowerUpsInLevel(FindUnusedPowerUps(engine)); }

// Collects the result of a level, which all models get afterwards. A seed decides how the cards are dealt: if the player has lost,
// remembers the seed, so that the next try of this level deals other cards.
void LevelModel::FinishLevel(const LevelEndResultState& result, SolitaireEngine& engine) {
    Statistics.OnLevelFinished(engine, result);

    ::LevelFinishedArgs args;
    args.Won = result.LevelCurrentState == LevelCurrentState::Won;
    args.LevelConfig = std::make_shared<const ::LevelConfig>(engine.LevelConfig());
    args.Coins = result.Coins;
    args.LevelStats = engine.Rule<LevelStatsController>().Stats;
    args.RemainingCards = engine.StockController.CardCount();
    args.UnusedPowersUp = FindUnusedPowerUps(engine);
    args.PlayedCards = CountPlayedCards(engine);
    // The level has shuffled the cards that a streak can bring. The next level continues with this order.
    _streakRandomCards = args.LevelConfig->LevelStreakSettings.StreakRandomCards;

    auto& goals = engine.Rule<LevelGoalsController>();
    goals.Sync();
    for (auto& goal : goals.Goals)
        args.CompletedGoals[goal.Kind->GoalsType] = std::max(0, goal.Completed());

    if (args.Won) {
        _usedSeedManager.Clear();
        _usedSeedManager.Save();
        // After the last level of the journey, levels bring no stars.
        args.Stars = engine.LevelConfig().LevelProgressionStats.IsEndGame ? 0 : 1;
        // Despite the name, these are the points for the event Cards Mastery.
        args.CardsTreasuryPoints = engine.Rule<CardsMasteryLevelController>().TotalClaimedPoints;
        args.CookieRushPoints = engine.Rule<CookieRushInLevelController>().Amount;
    } else {
        _usedSeedManager.AddSeed(engine.StartSeed);
    }
    LevelFinishedArgs = std::move(args);
}

// Called if a level couldn't be started because of an error. The player loses no life, and gets the chosen power-ups back.
void LevelModel::RefundStart() {
    WalletModel::Instance().RemoveReserveLineOnQuit();
    WalletModel::Instance().ReturnPowerUpsFromLevel();
}

MODEL(LevelModel)
