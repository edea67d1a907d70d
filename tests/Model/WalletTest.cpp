#include "Communication/RestService.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Model/Player.h"
#include "Model/Progression/ProgressionData.h"
#include "Model/Save/SaveGameManager.h"
#include "OwnSettings.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Economy/ChestSettings.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/Economy/PowerUpSettings.h"
#include "Settings/GeneralSettings.h"

using Wallet = Player;

TEST_F(Wallet, NewPlayerGetsStartingItemsOnce) {
    Data().Get<WalletData>() = {};
    Data().Get<WalletData>().registrationState = WalletData::RegistrationStateInvalid;
    login.extraRewards = ExtraCardAbTest{.registrationRewards = {{RewardType::HappyJoker, 3, 0, {}}}};
    for (bool isNew : {true, false}) {
        login.justRegistered = isNew;
        LogIn();
        EXPECT_EQ(wallet.Coins(), 2000);
        EXPECT_EQ(wallet.Lives(), 5);
        EXPECT_EQ(wallet.Wallet().UndoWallet.Amount, 3);
        EXPECT_EQ(wallet.Wallet().WildcardWallet.Amount, 2);
        EXPECT_EQ(wallet.Booster(RewardType::Broom)->Amount, 2);
        EXPECT_EQ(wallet.Booster(RewardType::HappyJoker)->Amount, 2 + 3);
        EXPECT_EQ(wallet.GetPowerUp(RewardType::MagnetPowerUp)->Amount, 1);
    }
    std::erase_if(wallet.Wallet().BoosterWallet.Boosters, [](auto& item) { return item.RewardType == RewardType::Broom; });
    wallet.Booster(RewardType::TrashCan)->Amount = 7;
    LogIn();  // adds boosters that are new in the game
    EXPECT_EQ(wallet.Booster(RewardType::Broom)->Amount, 2);
    EXPECT_EQ(wallet.Booster(RewardType::TrashCan)->Amount, 7);
}

TEST_F(Wallet, EachRewardChangesItsOwnBalance) {
    struct Case {
        Reward reward;
        int64_t (*amount)(WalletData& wallet);
        int64_t grows;
    };
    OwnSettings<ChestSettings> chests;
    chests->smallChestRewards = {{RewardType::Undo, 1, 0, {}}};
    auto& all = wallet.Wallet();
    all.Lives.Amount = 3;
    for (auto& [reward, amount, grows] : std::initializer_list<Case>{
             {{RewardType::Coins, 100, 0, {}}, [](auto& w) { return w.Coins.Amount; }, 100},
             {{RewardType::CoinsPack, 50, 0, {}}, [](auto& w) { return w.Coins.Amount; }, 50},
             {{RewardType::Stars, 2, 0, {}}, [](auto& w) { return w.Stars.Amount; }, 2},
             {{RewardType::Lives, 9, 0, {}}, [](auto& w) { return w.Lives.Amount; }, 2},  // never more than five
             {{RewardType::ExtraCard, 3, 0, {}}, [](auto& w) { return w.ExtraMoves.Amount; }, 3},
             {{RewardType::SkipIt, -1, 0, {}}, [](auto& w) -> int64_t { return w.VideoAdsWallet.SkipItAmount; }, -1},
             {{RewardType::Gloves, 4, 0, {}}, [](auto& w) -> int64_t { return w.HiddenGardenWallet.Amount; }, 4},
             {{RewardType::HappyJoker, 2, 0, {}},
              [](auto& w) -> int64_t { return w.BoosterWallet.Get(RewardType::HappyJoker)->Amount; },
              2},
             {{RewardType::PowerUpPack, 2, 0, {}},
              [](auto& w) -> int64_t { return w.PowerUpsWallet.Get(RewardType::ZeppelinPowerUp)->Amount; },
              2},
             {{RewardType::SmallChest, 1, 0, {}}, [](auto& w) { return w.UndoWallet.Amount; }, 1},           // opens at once
             {{RewardType::ChestLeaderboardGiftBox1, 1, 0, {}}, [](auto& w) { return w.Coins.Amount; }, 0},  // stays closed
         }) {
        auto before = amount(all);
        Reward(reward).Assign(RewardSource::Debug);
        EXPECT_EQ(amount(all) - before, grows) << NameOf(reward.RewardType);
    }
    Reward{RewardType::PowerUpTimedBundle, 0, 30, {}}.Assign(RewardSource::Debug);
    for (auto& item : all.PowerUpsWallet.PowerUps)
        EXPECT_TRUE(item.IsUnlimitedMode()) << NameOf(item.RewardType);
}

TEST_F(Wallet, RewardsOfOneKindAreMerged) {
    auto merged = Reward::MergeRewards({{RewardType::Coins, 10, 0, {}},
                                        {RewardType::RewardsMultiplier, 2, 30, {}},
                                        {RewardType::Coins, 5, 0, {}},
                                        {RewardType::RewardsMultiplier, 3, 60, {}}});
    ASSERT_EQ(merged.size(), 2u);
    EXPECT_EQ(merged[0].Amount, 15);
    EXPECT_EQ(merged[1].Amount, 2);  // multipliers aren't added up
    EXPECT_EQ(merged[1].Duration, 90);
}

TEST_F(Wallet, BuyingPowerUpAddsItAndTakesCoins) {
    wallet.Wallet().Coins.Amount = 5000;
    auto& magnet = *wallet.GetPowerUp(RewardType::MagnetPowerUp);
    int owned = magnet.Amount;
    wallet.BuyPowerUp(magnet);
    EXPECT_EQ(magnet.Amount, owned + magnet.Settings()->PackAmount);
    EXPECT_EQ(wallet.Coins(), 5000 - magnet.Settings()->Price);
}

TEST_F(Wallet, SendsSpentMoneyWithoutExponent) {
    for (auto [spent, text] : {std::pair{0.29, "0.29"}, {99'999.71, "100000"}, {900'000.0, "1000000"}}) {
        wallet.AddIapSpend(spent);
        for (auto& [name, value] : RestService::Instance().GameHeaders())
            if (name == RestService::IAPSpend)
                EXPECT_EQ(value, text);
    }
}

TEST_F(Wallet, SavesChangesWithoutWalletUpdatedEvent) {
    SaveGameManager::Instance().SetSaveTarget(SaveTarget::Device);
    struct Screen : RoutineOwner {
        int updates = 0;
    } screen;
    wallet.WalletUpdated.Subscribe(screen, [&screen] { ++screen.updates; });
    for (auto change : {+[] { WalletModel::Instance().AddStickyNotes(2); }, +[] { WalletModel::Instance().AddUndoUnlimited(60); },
                        +[] { WalletModel::Instance().AddWildcardUnlimited(60); }}) {
        change();
        world.Step(0.01f);
        auto saved = SaveGameManager::LoadData();
        ASSERT_TRUE(saved);
        EXPECT_TRUE(SameRecords(saved->Get<WalletData>(), wallet.Wallet()));
    }
    EXPECT_EQ(screen.updates, 0);
}

TEST_F(Wallet, ItemValueIsRoundedDownAndNeverOverflows) {
    EconomySettings settings;
    settings.InventoryStashValues = {{RewardType::LivesUnlimited, 2.5}};
    EXPECT_EQ(settings.GetValueInCost(RewardType::Wildcard, 3, 0), 3600);
    EXPECT_EQ(settings.GetValueInCost(RewardType::LivesUnlimited, 0, 61), 152);
    EXPECT_EQ(settings.GetValueInCost(RewardType::Wildcard, INT32_MAX, 0), INT32_MAX);
    EXPECT_EQ(settings.GetValueInCost(RewardType::Lives, 5, 0), 0);
}

// ---- Lives

TEST_F(Wallet, LivesRefillOneAfterAnother) {
    int64_t refill = GeneralSettings::Instance().lifeRefillMillis;
    wallet.LoseLive(RewardSource::RegularLoseLevel);
    At(Noon + refill / 3);
    wallet.LoseLive(RewardSource::RegularLoseLevel);  // the timer is already running
    struct Case {
        double refills;
        int lives;
    };
    for (auto [refills, lives] : {Case{0.9, 3}, {1.1, 4}, {1.9, 4}, {2.1, 5}, {20, 5}}) {
        At(Noon + static_cast<int64_t>(refills * static_cast<double>(refill)));
        wallet.FillLivesIfNeeded();
        EXPECT_EQ(wallet.Lives(), lives) << refills;
    }
    wallet.Wallet().Lives = {1, Noon + Minute, 0};
    At(Noon + 2 * Minute + 3 * refill);  // one life came back a minute after noon, and three more since then
    LogIn();
    EXPECT_EQ(wallet.Lives(), 5);
}

TEST_F(Wallet, LivesRefillAfterClockWasAhead) {
    At(Noon + 400 * Day);
    wallet.LoseLive(RewardSource::RegularLoseLevel);
    At(Noon);  // the server has reported the right time
    wallet.FillLivesIfNeeded();
    EXPECT_EQ(wallet.Lives(), 4);
    At(Noon + GeneralSettings::Instance().lifeRefillMillis + Minute);
    wallet.FillLivesIfNeeded();
    EXPECT_EQ(wallet.Lives(), 5);
}

TEST_F(Wallet, LostLevelCostsLifeUnlessUnlimited) {
    Play(false);
    EXPECT_EQ(wallet.Lives(), 4);
    wallet.AddUnlimitedLives(60);
    Play(false);
    EXPECT_EQ(wallet.Lives(), 4);
    Play(true, 80);
    EXPECT_EQ(wallet.Coins(), 80);
    EXPECT_EQ(wallet.Stars(), 1);
}

TEST_F(Wallet, KilledLevelCostsLifeUnlessAlreadyRefilled) {
    struct Case {
        int64_t millis;
        int lost;
    };
    for (auto [millis, lost] : {Case{Minute, 1}, {GeneralSettings::Instance().lifeRefillMillis + Minute, 0}}) {
        At(Noon);
        wallet.Wallet().Lives = {5, 0, 0};
        Data().Get<ProgressionData>().currentWinningStreak = 3;
        Begin();
        At(Noon + millis);
        for (int i = 0; i < 2; ++i)
            UserStateModel::Instance().CheckIfLifeIsLost();
        EXPECT_EQ(wallet.Lives(), 5 - lost) << millis;
        EXPECT_EQ(progression.CurrentWinningStreak(), 0);
    }
    EXPECT_EQ(progression.CurrentLoseStreak(), 2);
    Play(true);
    UserStateModel::Instance().CheckIfLifeIsLost();
    EXPECT_EQ(progression.CurrentLoseStreak(), 0);
}

TEST_F(Wallet, KilledLevelReturnsPowerUpsThatAreStillInTheStock) {
    constexpr auto Magnet = RewardType::MagnetPowerUp;
    auto& level = LevelModel::Instance();
    int32_t before = wallet.GetPowerUp(Magnet)->Amount;
    for (bool isDrawn : {false, true}) {
        level.StartLevel(progression.NexLevel(), std::nullopt, false, 0, {{.RewardType = Magnet, .ReturnIfUnused = true}}, std::nullopt);
        auto config = level.CreateLevelConfig({}, 0);
        LevelContext context;
        SolitaireEngine engine(context, FreeRandom(1));
        engine.Initialize(config);
        while (isDrawn && !engine.StockController.IsStockEmpty())
            engine.StockController.RemoveLastStockCard();
        level.OnMoveFinished(engine);
        for (int i = 0; i < 2; ++i)
            LogIn();
        EXPECT_EQ(wallet.GetPowerUp(Magnet)->Amount, before + 1) << "the second one was drawn";
    }
}

// If the game is killed at the end of a frame, the last save may be missing although all other files are new.
TEST_F(Wallet, PowerUpsAreNeitherLostNorDoubledWhereverGameIsKilled) {
    constexpr auto Magnet = RewardType::MagnetPowerUp;
    constexpr auto SaveKey = SaveGameManager::SaveGameKey;
    auto& level = LevelModel::Instance();
    auto restart = [&] {
        Preferences::Reload();
        UserStateModel::Instance().Data = SaveGameManager::LoadData();
        LogIn();
        UserStateModel::Instance().CheckIfLifeIsLost();
    };
    auto startLevel = [&] {
        Reward{Magnet, -1, 0, {}}.Assign(RewardSource::InLevel);
        level.StartLevel(progression.NexLevel(), std::nullopt, false, 0, {{.RewardType = Magnet, .ReturnIfUnused = true}}, std::nullopt);
    };
    auto endLevel = [&] {
        auto config = std::make_shared<const LevelConfig>(level.CreateLevelConfig({}, 0));
        UserStateModel::Instance().OnLevelFinished({.LevelConfig = config, .UnusedPowersUp = {Magnet}});
    };
    SaveGameManager::Instance().SetSaveTarget(SaveTarget::Device);
    wallet.SaveState();
    int32_t owned = wallet.GetPowerUp(Magnet)->Amount;

    // Plays each course of events and kills the game after it, once with the last save and once without it: the other files may reach the
    // disk before the save.
    const std::vector<std::function<void()>> courses[] = {
        {startLevel}, {startLevel, endLevel}, {startLevel, restart}, {startLevel, endLevel, startLevel}};
    for (auto& frames : courses)
        for (bool isLastSaveMissing : {false, true}) {
            SCOPED_TRACE(Compose(&frames - courses, isLastSaveMissing ? " without the last save" : ""));
            std::string previousSave;
            for (auto& runFrame : frames) {
                world.Step(0.01f);
                previousSave = Preferences::GetString(SaveKey);
                runFrame();
            }
            world.Step(0.01f);
            if (isLastSaveMissing)
                Preferences::SetString(SaveKey, previousSave);
            SaveGameFile::Delete();  // the second copy of the save, so that the restart reads the one in Preferences

            restart();
            EXPECT_EQ(wallet.GetPowerUp(Magnet)->Amount, owned);
        }
}

// ---- Rewards for a limited time

TEST_F(Wallet, ActiveMultiplierIsExtendedButNotIncreased) {
    auto& bonus = BonusRewardsModel::Instance();
    Reward twice{RewardType::RewardsMultiplier, 2, 60, {}}, thrice{RewardType::RewardsMultiplier, 3, 60, {}};
    EXPECT_EQ(bonus.GetRewardMultiplier(), 1);
    twice.Assign(RewardSource::Debug);
    At(Noon + 30 * Minute);
    thrice.Assign(RewardSource::Debug);
    At(Noon + 119 * Minute);
    EXPECT_EQ(bonus.GetRewardMultiplier(), 2);
    At(Noon + 121 * Minute);
    EXPECT_EQ(bonus.GetRewardMultiplier(), 1);
    thrice.Assign(RewardSource::Debug);
    EXPECT_EQ(bonus.GetRewardMultiplier(), 3);
}
