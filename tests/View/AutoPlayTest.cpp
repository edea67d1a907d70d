#include "LevelPlayer.h"
#include "Model/Level/LevelModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Settings/Levels/LevelSettingsLoader.h"
#include "View/AutoPlay/AutoBotLevelPlayer.h"
#include "View/AutoPlay/AutoBotPlayer.h"

namespace {
std::string LevelOf(int cards, const char* card) {
    std::string table;
    for (int id = 1; id <= cards; ++id)
        table +=
            Compose(id > 1 ? "," : "", R"({"ElementType": "Card", "Id": )", id, R"(, "position": [)", id * 100 - 500, ", 0, 0]", card, "}");
    return R"({"Input": {"Board": {"allTableObjects": [)" + table + R"(]}, "Seeds": {"startDeckSize": 5}}})";
}

template <class Condition>
bool PlayUntil(LevelPlayer& player, Condition condition) {
    for (int i = 0; i < 4000 && !condition(); ++i)
        player.Step();
    return condition();
}

bool IsAtHome() { return World::Get().SceneName() == "MainScene"; }
}  // namespace

TEST(AutoPlay, ContinuesAfterLossWinAndPopupThatCannotBeClosed) {
    LevelPlayer player(1);
    int level = ProgressionModel::Instance().NexLevel().InternalLevel;
    WalletModel::Instance().Wallet().WildcardWallet.Amount = 0;
    auto& bot = AutoBotPlayer::Instance();
    auto& results = bot.ResultsSoFar();
    {
        // All cards are kings, and no king fits another. So the level is lost.
        Download kings(level, LevelOf(9, R"(, "isRigged": true, "RiggedCard": {"Rank": 13, "CardSuit": "Hearts"})"));
        LevelStarter::StartNextLevel();
        player.Step();
        bot.SetEnabled(true);
        EXPECT_TRUE(PlayUntil(player, [&] { return results.lost == 1 && IsAtHome(); }));
    }
    Download easy(level, LevelOf(1, ""));
    static std::string warnings;
    warnings.clear();
    SetLogListener([](LogLevel logLevel, std::string_view text) {
        if (logLevel >= LogLevel::Warning)
            warnings += text;
    });
    AlertPopup::ShowError("has no button")->Object().DestroyChildren();
    EXPECT_TRUE(PlayUntil(player, [&] { return results.won == 1 && IsAtHome(); }));
    EXPECT_EQ(warnings, "auto player: AlertPopup stays open and is taken away");
    EXPECT_EQ(results.failed, 0);
    EXPECT_EQ(WalletModel::Instance().Lives(), WalletModel::Instance().MaxTimerLives());

    bot.SetEnabled(false);
    EXPECT_FALSE(PlayUntil(player, [&] { return results.won == 2; }));
}

// Each power-up waits on the waste until the player picks the card for it.
TEST(AutoPlay, PlaysTheOpenLevelWithItsPowerUps) {
    auto level = LevelSettingsLoader::Load(5);
    level.Input.Seeds.startDeckSize = 60;
    Download longer(5, ToJson(level));
    LevelPlayer player(5, LevelDifficulty::Regular, {RewardType::BalloonPowerUp, RewardType::MagnetPowerUp, RewardType::ZeppelinPowerUp});
    AutoBotLevelPlayer::Instance().StartPlay();
    EXPECT_TRUE(PlayUntil(player, &IsAtHome));
    EXPECT_TRUE(LevelModel::Instance().LevelFinishedArgs->Won);
    EXPECT_EQ(errors, "");
}
