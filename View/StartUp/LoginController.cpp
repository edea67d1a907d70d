#include "View/StartUp/LoginController.h"

#include "Engine/Effects/SceneFade.h"
#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Model/AppStateTracker.h"
#include "Model/Save/SaveGameManager.h"
#include "Model/User/UserIdManager.h"
#include "Model/UserStateModel.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Settings/GeneralSettings.h"
#include "Utility/Time/GameTime.h"
#include "View/Common/DisplayUserClick.h"
#include "View/Level/LevelStarter.h"
#include "View/Popup/PopupManager.h"

COMPONENT(LoginController, Component, title)

void LoginController::OnStarted() {
    title->play.Subscribe(*this, &LoginController::LoadNextScene);
    Guard("starting the services", [&] { Initialize(); });
    AudioManager::Instance().PlayMusic("main_screen_music");
    StartRoutine(TryToLogin());
}

void LoginController::Initialize() {
    GameTime::Initialize();
    AnalyticsTracker::Initialize(UserIdManager::UserId(), GameTime::Now());
    AppStateTracker::Instance();
    SaveGameManager::Instance();
    KilnTimerSingleton::Instance();
    PopupManager::Instance();
    if (GeneralSettings::Instance().shouldDisplayClick)
        DisplayUserClick::Instance();
    GameNotificationsManager::Instance().StartInitialization();
    AnalyticsTracker::LogEvent("LoginInitializationFinished");
}

Routine LoginController::TryToLogin() {
    title->ShowProgress(0.35f);
    co_await UserStateModel::Instance().TryLogin();
    title->ShowProgress(1);
    if (FirstLevel > 0) {
        LoadNextScene();
        co_return;
    }
    co_await Seconds(0.3);
    title->ShowPlayButton();
}

void LoginController::LoadNextScene() {
    SceneFade::Start();
    if (FirstLevel > 0)
        LevelStarter::StartAsReached(FirstLevel);
    else
        LevelStarter::StartNextLevel();
}
