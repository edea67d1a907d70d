#pragma once

#include "GameMechanics/Data/LevelConfig.h"
#include "Model/Level/LevelModel.h"
#include "Records/Login/LoginMessages.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Save/SaveGameFile.h"
#include "Model/UserData.h"
#include "Model/UserStateModel.h"
#include "Model/Wallet/WalletModel.h"
#include "SteppedWorld.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <gtest/gtest.h>

#include <filesystem>

// An open screen. The player looks at it as long as this object exists.
struct Screen : Trackable {};

// Logs in a new player before each test, without a game server. At() sets the server's time.
class Player : public testing::Test {
protected:
    static constexpr int64_t Minute = Millis::Minute, Hour = Millis::Hour, Day = Millis::Day;
    static constexpr int64_t Noon = 20'000 * Day + 12 * Hour;  // on a Friday

    Player() {
        std::filesystem::remove_all(_folder);
        FileUtils::SetDataFolder(_folder);
        Preferences::Reload();
        UserStateModel::Instance().Data = std::make_unique<UserData>();
        At(Noon);
        LogIn();
        wallet.Wallet().Lives.Amount = 5;
    }
    ~Player() {
        SaveGameFile::Flush();
        UserStateModel::Instance().Unload();
        Preferences::Reload();
        FileUtils::SetDataFolder(_before);
        Preferences::Reload();
        std::filesystem::remove_all(_folder);
    }

    static void At(int64_t time) { GameTime::InitializeServerTime(time, 0); }
    void LogIn() { UserStateModel::Instance().Initialize(login); }
    UserData& Data() { return *UserStateModel::Instance().Data; }
    void ReachLevel(int level) { progression.ReachLevel(level); }

    LevelConfig Begin() {
        LevelModel::Instance().StartLevel(progression.NexLevel(), std::nullopt, false, 0, {}, std::nullopt);
        return LevelModel::Instance().CreateLevelConfig({}, 0);
    }
    static void End(LevelConfig config, bool isWon, int64_t coins = 0) {
        LevelFinishedArgs args;
        args.Won = isWon;
        args.LevelConfig = std::make_shared<const LevelConfig>(std::move(config));
        args.Stars = isWon && !args.LevelConfig->LevelProgressionStats.IsEndGame ? 1 : 0;
        args.Coins = coins;
        UserStateModel::Instance().OnLevelFinished(args);
    }
    // The level isn't a hard one, whatever the journey has at this place.
    void Play(bool isWon, int64_t coins = 0) {
        auto config = Begin();
        config.LevelJourneySettings.UserDifficulty = LevelDifficulty::Regular;
        End(std::move(config), isWon, coins);
    }

    SteppedWorld world;
    LoginResponse login;
    WalletModel& wallet = WalletModel::Instance();
    ProgressionModel& progression = ProgressionModel::Instance();

private:
    std::string _before = FileUtils::DataFolder();
    std::string _folder = testing::TempDir() + "quilted-player-" + std::to_string(getpid());
};
