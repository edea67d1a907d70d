#include "Model/UserStateModel.h"

#include "Communication/RestService.h"
#include "Engine/Network/Reachability.h"
#include "Model/BaseModel.h"
#include "Model/Bonus/BonusModels.h"
#include "Model/Level/LevelModel.h"
#include "Model/Login/LoginInfoCache.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Registry.h"
#include "Model/Save/SaveGameManager.h"
#include "Model/User/UserIdManager.h"
#include "Model/UserData.h"
#include "Model/Wallet/WalletModel.h"
#include "Services/Analytics/MmpTracker.h"
#include "Services/Bundles/AssetBundleManager.h"
#include "Settings/GeneralSettings.h"
#include "Model/User/RegistrationSettings.h"
#include "Utility/ClassName.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Guard.h"
#include "Utility/Time/GameTime.h"

#include <typeinfo>

namespace {
LoginDeviceInfo CreateDeviceInfo() {
    LoginDeviceInfo info;
    info.platform = AssetBundleManager::Platform;
    info.buildVersion = GameVersion::Text;
    info.buildNumber = Compose(GameVersion::GetBundleVersionCode());
    return info;
}

LoginRequest CreateRequest(const UserData& data, bool hasUserId, bool hasData) {
    LoginRequest request;
    request.userId = UserIdManager::UserId();
    request.username = data.UserInfo.FindUsername();
    if (!hasUserId)
        request.data = ToJson(data, SaveGameManager::JsonSerializerSettings);
    request.loginInfo = CreateDeviceInfo();
    request.packUserData = !hasData;
    request.userLevel = data.UserJourneyLevel();
    return request;
}
}  // namespace

UserStateModel::UserStateModel() : _allModels(ListAllModels()) {}
UserStateModel::~UserStateModel() = default;

UserStateModel& UserStateModel::Instance() {
    static auto& instance = *new UserStateModel;
    return instance;
}

Routine UserStateModel::TryLogin() {
    auto& saves = SaveGameManager::Instance();
    double startTimeFull = DeviceClock::SecondsSinceStart();
    bool hasUserId = UserIdManager::HasUserId();
    saves.SaveNow();  // of a login before this one
    saves.SetReach(SaveReach::Memory);
    Data = SaveGameManager::LoadData();
    bool hasData = Data != nullptr;
    // A known player without a document has one at the server. Until that has come, nothing may take its place.
    bool isDocumentAtServer = hasUserId && !hasData;
    if (!hasData) {
        Data = RegistrationSettings::GenerateRegistrationData();
        saves.Save(false);
    }
    if (!isDocumentAtServer)
        saves.SetReach(SaveReach::Device);

    auto request = CreateRequest(*Data, hasUserId, hasData);
    std::optional<LoginResponse> response;
    double startTime = 0;
    for (int retryCount = 1; !response; ++retryCount) {
        startTime = DeviceClock::SecondsSinceStart();
        response = co_await RestService::Instance().SendRequestToMainServer<LoginResponse>(LoginRequest::Url, request);
        if (response)
            break;
        std::string reachability(NameOf(GetNetworkReachability()));
        AnalyticsTracker::LogEvent("LoginFailed", {{"retryCount", Compose(retryCount)}, {"networkReachability", reachability}});
        if (retryCount == 1 && !isDocumentAtServer && LoginInfoCache::HasCache()) {
            if (auto cache = LoginInfoCache::GetCachedLoginInfo()) {
                response = std::move(cache->loginResponse);
                if (auto username = Data->UserInfo.FindUsername())
                    response->user.username = *username;  // may have changed since that login
                RestService::Instance().ServerToken = std::move(cache->AuthToken);
                AnalyticsTracker::LogEvent("UseLoginCache");
            }
            continue;
        }
        if (retryCount == 1 && !hasUserId) {
            LogError("Registration Fail");
            AnalyticsTracker::LogEvent("RegistrationFail", {{"networkReachability", reachability}});
        }
        co_await RealSeconds(0.5);
    }
    double endTime = DeviceClock::SecondsSinceStart();
    // At once: a download may take its time, and the clock would be late by that.
    if (response->serverClock)
        GameTime::InitializeServerTime(response->serverClock->currentTime, endTime - startTime);

    SettingsVersion = AnalyticsTracker::Subject.settingsVersion = response->dynSett.ldVer;
    co_await AssetBundleManager::InitializeAssetBundle(std::string(AssetBundleManager::LevelBundleName), response->dynSett.ldVer);
    if (!hasData && !response->user.data.empty()) {
        auto copy = std::make_unique<UserData>();
        FromJson(Json::Parse(response->user.data), *copy);
        Data = std::move(copy);
        saves.Save(false);
    }
    saves.SetReach(SaveReach::Server);
    Initialize(*response);
    if (response->justRegistered) {
        AnalyticsTracker::LogEvent("Registration");
        AnalyticsTracker::SetRegistrationProperties();
    }
    AnalyticsTracker::LogEvent("LoginFinished",
                               {{"fullLoginDuration", endTime - startTimeFull}, {"serverResponseDuration", endTime - startTime}});
    Guard("life of a level that was left", [&] { CheckIfLifeIsLost(); });
}

// A level that was killed while it was played counts as lost. The life goes only while it would still be missing.
void UserStateModel::CheckIfLifeIsLost() {
    if (!Preferences::HasKey(WalletModel::LiveReservedString))
        return;
    auto life = FromJson<WalletModel::LevelStartReservedLife>(Preferences::GetString(WalletModel::LiveReservedString));
    if (GameTime::UtcNowTimestamp() - life.Timestamp < GeneralSettings::Instance().lifeRefillMillis)
        WalletModel::Instance().LoseLive(RewardSource::RegularLoseLevelFromBackground);
    AnalyticsTracker::LogEvent("LevelForceQuit", {{"userJourneyLevel", life.UserJourneyLevel},
                                                  {"levelDifficulty", NameOf(life.LevelDifficulty)},
                                                  {"isEndGame", life.IsEndGame},
                                                  {"isGardenLeague", life.IsGardenLeague}});
    MomsGiftModel::Instance().OnForcedLoseLife();
    WalletModel::Instance().RemoveReserveLineOnQuit();
    ProgressionModel::Instance().OnBackgroundForceQuit();
    SuperCopterModel::Instance().OnForcedQuit();
}

// One that fails is reported by its name and stops none of the others.
void UserStateModel::TellAll(std::string_view what, FunctionRef<void(Model&)> tell) {
    for (auto* model : _allModels)
        Guard(Compose(ClassNameOf(*model), what), [&] { tell(*model); });
}

void UserStateModel::Initialize(const LoginResponse& loginResponse) {
    TellAll(" at the login", [&](Model& model) { model.Initialize(loginResponse, *Data); });
    FirebaseManagerWrapper::Instance().OnLogin(UserIdManager::UserId(), loginResponse.dynSett.enableFirebaseAnalytics);
    for (auto* model : _allModels)
        model->Subscribe();
    _initialized = true;
    LoginInfoCache::Save(loginResponse);
}

void UserStateModel::OnStartLevel() {
    TellAll(" at a level's start", [](Model& model) { model.OnStartLevel(); });
}

void UserStateModel::OnLevelFinished(const LevelFinishedArgs& levelFinishedArgs) {
    TellAll(" at a level's end", [&](Model& model) { model.OnLevelFinished(levelFinishedArgs); });
    MmpTracker::TrackLevelFinished(levelFinishedArgs.Won, levelFinishedArgs.LevelConfig->LevelProgressionStats.UserJourneyLevel);
}

void UserStateModel::ScheduleNotifications() {
    if (!Data)
        return;
    TellAll(" with its reminders", [](Model& model) { model.ScheduleNotifications(); });
}

void UserStateModel::OnReturnToBackground() {
    if (!_initialized || !Data)
        return;
    TellAll(" at the return", [](Model& model) { model.OnReturnFromBackground(); });
}

void UserStateModel::OverrideData(std::unique_ptr<UserData> userData) {
    Data = std::move(userData);
    SaveGameManager::Instance().Save(true);
}

void UserStateModel::Unload() {
    Data.reset();
    _initialized = false;
}
