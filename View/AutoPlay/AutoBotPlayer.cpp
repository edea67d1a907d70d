#include "View/AutoPlay/AutoBotPlayer.h"

#include "Engine/Frame/Time.h"
#include "Engine/Input/Finger.h"
#include "Engine/Input/Input.h"
#include "Model/Level/LevelModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/Wallet/WalletModel.h"
#include "View/AutoPlay/AutoBotLevelPlayer.h"
#include "View/Debug/DebugPopup.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/Level/LevelStarter.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/LevelEndedPopup.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"
#include "View/SolitaireLeague/SolitaireLeaguePopups.h"

namespace {
constexpr double MaxSecondsOfPopups = 60, MaxSecondsToStartLevel = 15;
}

void AutoBotPlayer::Begin() {
    Instance().SetEnabled(true);
    Time::SetScale(2);
}

void AutoBotPlayer::SetEnabled(bool isEnabled) {
    _isEnabled = isEnabled;
    if (isEnabled && !_play.IsRunning())
        _play = StartRoutine(Play());
}

static void SkipTutorialsAndAddLives() {
    TutorialModel::Instance().ClearAll();
    if (!WalletModel::Instance().LivesUnlimited())
        WalletModel::Instance().AddUnlimitedLives(60);
}

// Starts a level at home, plays it, and so on until the automatic play is switched off. Goes on after an error, too.
Routine AutoBotPlayer::Play() {
    while (_isEnabled) {
        auto& scene = World::Get().SceneName();
        if (scene == "MainScene" || scene == "LevelScene")
            SkipTutorialsAndAddLives();

        bool hasSucceeded = true;
        if (scene == "MainScene")
            hasSucceeded = co_await Guard("auto player at home", StartLevel());
        else if (scene == "LevelScene")
            hasSucceeded = co_await Guard("auto player in a level", PlayLevel());
        if (!hasSucceeded)
            ReturnHomeAfterError();

        co_await NextFrame();
    }
}

// Waits until the home screen has opened everything that opens by itself, then starts the next level.
Routine AutoBotPlayer::StartLevel() {
    co_await Seconds(4);

    constexpr double QuietSecondsBeforePlay = 1.5;
    auto& popups = PopupManager::Instance();
    double startTime = Time::Now();
    double quietSince = startTime;
    while (Time::Now() < quietSince + QuietSecondsBeforePlay) {
        if (popups.NumOfPopups() > 0 || !Input::IsEnabled()) {
            co_await AutoBotLevelPlayer::ClosePopups();
            quietSince = Time::Now();
        }
        if (quietSince > startTime + MaxSecondsOfPopups)
            throw std::runtime_error("popups keep opening on the home screen, or taps stay disabled");
        co_await NextFrame();
    }

    while (World::Get().SceneName() == "MainScene") {
        if (Time::Now() > quietSince + MaxSecondsToStartLevel)
            throw std::runtime_error("the next level doesn't begin");

        if (auto popup = popups.GetPopup<StartLevelPopup>())
            Finger::Tap(*popup->Object().FindDescendant("PlayLevel"));
        else if (auto league = popups.GetPopup<JoinSolitaireLeaguePopup>())
            Finger::Tap(league->enterBtn->Object());
        else if (popups.GetPopup<SolitaireLeagueFinishTasksPopup>())
            StartLevelPopup::Show({}, {});  // play on without building the missing pieces of the room
        else if (auto home = MainScreenController::Instance)
            Finger::Tap(home->homeScreen->playButtonController->Object());

        co_await Seconds(1);
    }
}

// Plays the level, also with the wildcards and extra cards that the player owns. Gives up if no move is left, and counts the result.
Routine AutoBotPlayer::PlayLevel() {
    auto level = AutoBotLevelPlayer::FindLevel();
    if (!level)
        co_return;

    co_await AutoBotLevelPlayer::PlayCards(level, AutoSupplies::Owned);
    if (!level)
        co_return;

    bool isNoMoveLeft = !level->IsSettled();
    if (isNoMoveLeft) {
        level->QuitLevel(QuitReason::ForceQuit);
        LevelEndedPopup::Show(*level, /*won=*/false);
    }

    auto& result = LevelModel::Instance().LevelFinishedArgs;
    bool isWon = result && result->Won;
    if (isWon)
        ++_results.won;
    else
        ++_results.lost;
    LogInfo(Compose("auto player: level ", level->LevelConfig().LevelProgressionStats.UserJourneyLevel, isWon ? " won" : " lost"));
    co_await AutoBotLevelPlayer::GoHome();
}

// Continues at the home screen after an error: removes all popups and gives up an open level.
void AutoBotPlayer::ReturnHomeAfterError() {
    PopupManager::Instance().RemoveAllPopups();
    if (auto level = AutoBotLevelPlayer::FindLevel()) {
        ++_results.failed;
        Guard("giving up a level", [&] { level->QuitLevel(QuitReason::ForceQuit); });
        LevelStarter::GoHome();
    } else if (auto home = MainScreenController::Instance) {
        home->NavigateToHomeScreen();
    }
    Input::SetEnabled(true);
}

DEBUG_COMMAND("Start Auto Bot", [] {
    AutoBotPlayer::Begin();
    if (auto popup = PopupManager::Instance().TopPopup())
        popup->Close();
})
